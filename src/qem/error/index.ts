export {
  isNetworkFailure,
  isNotFound,
  NetworkError,
  NotFoundError,
  ServerErrorData,
  ServerErrorFactory,
  ServerException,
  UnexpectedServerError,
  ValidationServerError,
} from "../core/server-errors";
export { ErrorService, errorService } from "./service";
export { TorvaLogServer } from "./torva";
export { UncaughtError } from "./uncaught-error";
