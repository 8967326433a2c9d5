import { error, RuntimeException } from "@/zirca/errors";

/** Pictures that can't be distributed over the pages of a design. */
@error("DistributionError")
export class DistributionError extends RuntimeException {}
