import "./start";
import "@/nuvel/global";
import { publish } from "@/nuvel/publish";
import * as qem from "./index";

publish("qem", qem);
