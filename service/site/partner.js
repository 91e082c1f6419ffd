// Runs on every page of the booking partner. In a frame of the application, it sends messages about what happens, and
// hides the site's own header.
const { application, tell } = JSON.parse(document.currentScript.dataset.settings);
const isInside = parent !== window;
// Origin of the page around this frame. In Firefox, it can be the text "null".
const around = location.ancestorOrigins?.[0];
// Origin that the page around this frame must have to receive the messages. If that page has the same host name as this
// site, its own origin is used, and otherwise the application's usual address. The ports aren't compared, because the
// application has another port in the simulated phone that developers use.
const listener = around?.startsWith('http') && new URL(around).hostname === location.hostname ? around : application;
const say = (message, fields) => parent.postMessage({ message, ...fields }, listener);

if (isInside) {
  document.documentElement.classList.add('is-inside');
  // The application shows a bar of its own above all pages except these.
  const isFirst = ['/', '/patient', '/booking/confirmed'].includes(location.pathname);
  document.documentElement.classList.toggle('is-below-bar', !isFirst);
  // If there is no referrer, the application itself has opened this page, and not a link on this site.
  say('ordavioLoading', { start: document.referrer === '' });
  addEventListener('DOMContentLoaded', () => {
    const { message, ...fields } = tell ?? {};
    if (message !== 'ordavioNotAuthorized') say('ordavioLoaded', { url: location.pathname });
    if (message) say(message, fields);
  });
  // Sends `ordavioWillUnload` when the page is left, or as soon as a form is submitted: the reply may take long, and
  // the page is outdated from then on.
  for (const event of ['submit', 'pagehide']) addEventListener(event, () => say('ordavioWillUnload'));
  addEventListener('click', (event) => {
    const link = event.target.closest('[data-message]');
    if (!link) return;
    event.preventDefault();
    say(link.dataset.message, {
      [link.dataset.message === 'ordavioPaymentRequested' ? 'paymentUrl' : 'url']: link.href,
    });
  });
} else {
  const menu = document.createElement('script');
  menu.src = `${application}/m/menu.js`;
  document.head.append(menu);
}
/** Sends a form whose result is this page again, without adding an entry to the browser's history. */
const sendFromHere = (form) =>
  fetch(form.action, { method: 'POST', body: new URLSearchParams(new FormData(form)) }).then(
    ({ url }) => location.replace(url),
    () => location.reload(),
  );
addEventListener('submit', (event) => {
  const form = event.target;
  const stays = 'stays' in form.dataset;
  if (form.isSent || stays) event.preventDefault();
  if (!form.isSent && stays) sendFromHere(form);
  form.isSent = true;
});
addEventListener('pageshow', () => {
  for (const form of document.forms) form.isSent = false;
});
