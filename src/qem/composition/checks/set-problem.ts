/** Adds the problem unless it is there, or removes it. Returns whether that changed anything. */
export function setProblem(
  validator: nuvel.validation.Validator,
  key: string,
  exists: boolean,
  create: () => nuvel.validation.Problem,
): boolean {
  if (exists === validator.hasProblem(key)) return false;
  if (exists) validator.addProblem(key, create());
  else validator.removeProblem(key);
  return true;
}
