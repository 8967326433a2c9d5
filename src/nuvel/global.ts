import "./start";
import * as nuvel from "./index";
import { publish } from "./publish";

publish("nuvel", nuvel);
