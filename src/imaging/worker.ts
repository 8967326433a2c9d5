import { MessageFunctionServer } from "@/zirca/worker/MessageFunctionServer";
import { workerFunctions } from "./workerFunctions";

// The imaging worker's own script: it serves its functions from the moment it is loaded.
new MessageFunctionServer(workerFunctions).start();
