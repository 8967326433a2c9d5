/** Keys that somebody types into a field are no commands. A tick box or a slider uses keys of its own, too. */
export function isTyping({ target }: Event): boolean {
  return target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
}
