import { publish } from "@/nuvel/publish";
import * as additions from "./index";

// Its modules reach all others through the globals `nuvel` and `qem`, and import only types from them.

publish("qem", additions);
qem.cart.provideCompositionModel(qem.composition);
