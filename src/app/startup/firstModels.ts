type ModelRecord = qem.presentation.PresentationModelRecord;

declare global {
  interface Window {
    /** What the script of the start page's places has asked for, by presentation type. */
    vrxFirstModels?: Record<string, Promise<ModelRecord>>;
  }
}

/** Asks for a presentation model long before the application runs, which then takes this answer. */
export function loadModelAhead(baseUrl: string, type: string): Promise<ModelRecord> {
  // As a stranger: the session is the application's to open.
  const options = { credentials: "omit" } as const;
  const answer = fetch(`${baseUrl}qem/presentationResources/model/${type}`, options);
  const model = answer.then((response) => {
    if (!response.ok) throw new Error(`No presentation of ${type}: ${response.status}`);
    return response.json();
  });
  window.vrxFirstModels = { ...window.vrxFirstModels, [type]: model };
  return model;
}

/** So the start page has the same pictures as its places, and at once. */
export function takeFirstModels(): void {
  for (const [type, model] of Object.entries(window.vrxFirstModels ?? {})) {
    qem.presentation.presentationService.takeAnswer(type, model);
  }
  delete window.vrxFirstModels;
}
