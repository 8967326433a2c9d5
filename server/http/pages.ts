const euros = new Intl.NumberFormat("fr-FR", { style: "currency", currency: "EUR" });

export const formatPrice = (amount: number) => euros.format(amount);

export const escapeHtml = (text: string) =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** The pages that a customer meets outside the application: payment, external shop and their ends. */
export function page(title: string, content: string): string {
  return `<!doctype html>
<html lang="fr">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<link rel="icon" href="/favicon.svg">
<style>
  @font-face { font-family: Roboto; font-display: swap;
    src: local("Roboto"), url("/fonts/Roboto/Roboto.ttf") }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #f6f4f0;
    color: #24302c; font: 16px/1.5 Roboto, system-ui, sans-serif }
  main { box-sizing: border-box; width: min(100vw - 32px, 440px); padding: 32px; background: #fff;
    border-radius: 12px; box-shadow: 0 8px 28px rgba(36, 48, 44, .16) }
  h1 { margin: 0 0 8px; font-size: 24px; font-weight: 500 }
  p { margin: 0 0 24px; color: #5a6661 }
  p:last-child { margin: 0 }
  form { display: flex; flex-wrap: wrap; gap: 12px }
  button, a.button { min-height: 44px; box-sizing: border-box; padding: 10px 22px; border: 0;
    border-radius: 999px; background: #1f6f5c; color: #fff; font: inherit; font-weight: 500;
    text-decoration: none; cursor: pointer }
  label { flex: 1 0 100% }
  input { box-sizing: border-box; width: 100%; min-height: 44px; padding: 0 12px; font: inherit }
  .quiet { background: #fff !important; color: #24302c !important; box-shadow: inset 0 0 0 1px #e3dfd7 }
  :focus-visible { outline: 2px solid #397af2; outline-offset: 2px }
</style>
<main>
<h1>${escapeHtml(title)}</h1>
${content}
</main>
</html>
`;
}
