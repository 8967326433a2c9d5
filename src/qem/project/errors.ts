import { RuntimeException } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { message } from "@/nuvel/core/text/messages";

/** A saved project that can't be opened or kept as it is. */
export class ProjectError extends RuntimeException {
  static {
    register(this, "qem.project.ProjectError");
  }

  /** Pictures of the design are gone. */
  static readonly PROJECT_HAS_ELEMENT_ERRORS = "PROJECT_HAS_ELEMENT_ERRORS";
  static readonly PROJECT_FILE_NOT_FOUND = "PROJECT_FILE_NOT_FOUND";
  static readonly PROJECT_FILE_INVALID = "PROJECT_FILE_INVALID";

  constructor(
    private readonly code: string,
    text?: string,
    cause?: unknown,
  ) {
    super(text, cause);
  }

  getCode(): string {
    return this.code;
  }
}

/** A change that was made to a project when it was loaded, for the user to know. */
export interface ProjectTransformation {
  readonly messageKey: string;
  readonly arguments?: readonly unknown[];
}

export const ProjectTransformation = {
  getMessageText(transformation: ProjectTransformation): string {
    return message(transformation.messageKey, ...(transformation.arguments ?? []));
  },
};
