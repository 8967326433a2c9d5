/**
 * Posts form fields to a page that answers no script, through a hidden frame. Resolves once the frame has
 * loaded the answer.
 */
export function postViaIFrame(
  url: string,
  fields: Readonly<Record<string, string>>,
): Promise<null> {
  return new Promise((resolve) => {
    const frame = document.createElement("iframe");
    frame.style.cssText = "position:absolute;width:1px;height:1px;left:-100px;top:-100px";
    frame.src = "about:blank";
    frame.onload = () => {
      frame.onload = () => {
        frame.remove();
        resolve(null);
      };
      submit(frame.contentDocument!, url, fields);
    };
    document.body.append(frame);
  });
}

function submit(page: Document, url: string, fields: Readonly<Record<string, string>>): void {
  const form = page.createElement("form");
  form.id = "form";
  form.method = "post";
  form.action = url;
  for (const [name, value] of Object.entries(fields)) {
    const input = page.createElement("input");
    input.type = "text";
    input.name = name;
    input.value = value;
    // The attribute alone survives being written as markup.
    input.setAttribute("value", value);
    form.append(input);
  }
  // A field named "submit" hides the form's own function.
  const submitForm = "HTMLFormElement.prototype.submit.call(document.getElementById('form'))";
  try {
    page.body.append(form);
    HTMLFormElement.prototype.submit.call(form);
  } catch {
    page.write(`${form.outerHTML}<script>${submitForm}</script>`);
    page.close();
  }
}
