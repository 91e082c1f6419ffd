/**
 * Stands in for `window.google.accounts.id` on a sign-in page, with `ask` supplying the answer.
 * `initialize` has to run before a button click or `prompt` is answered, because both report
 * through the callback kept in `settings`.
 */
const labels = { de: 'Weiter mit Google', bg: 'Продължете с Google' };
let settings;

async function askFor(locale) {
  const answer = await ask(locale);
  // Without an answer the callback isn't called, so the page hears nothing.
  if (answer) settings.callback({ credential: answer.token, select_by: 'btn' });
}

window.google = {
  accounts: {
    id: {
      initialize(options) {
        settings = options;
      },
      renderButton(place, { width, locale }) {
        const button = document.createElement('button');
        button.type = 'button';
        button.textContent = labels[locale] ?? 'Continue with Google';
        button.style = `display: block; width: ${width}px; height: 40px; cursor: pointer`;
        button.onclick = () => askFor(locale);
        place.replaceChildren(button);
      },
      prompt: () => askFor(document.documentElement.lang),
    },
  },
};
