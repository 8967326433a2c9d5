export {
  NetworkError,
  NotFoundError,
  ServerErrorData,
  ServerErrorFactory,
  ServerException,
  UnexpectedServerError,
  ValidationServerError,
} from "./server";
