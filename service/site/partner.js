// Runs on every page of the booking partner. Inside the application's frame it tells there what happens, and the page shows
// no header of its own: the application has one.
const { application, tell } = JSON.parse(document.currentScript.dataset.settings);
const isInside = parent !== window;
// The pages of a phone's application come from another port of this machine. Firefox says "null" to a frame that isn't told
// where it was led from.
const around = location.ancestorOrigins?.[0];
const listener = around?.startsWith('http') && new URL(around).hostname === location.hostname ? around : application;
const say = (message, fields) => parent.postMessage({ message, ...fields }, listener);

if (isInside) {
  document.documentElement.classList.add('is-inside');
  // Above all other pages stands the application's bar.
  const isFirst = ['/', '/patient', '/booking/confirmed'].includes(location.pathname);
  document.documentElement.classList.toggle('is-below-bar', !isFirst);
  // Nobody has led here but the application.
  say('ordavioLoading', { start: document.referrer === '' });
  addEventListener('DOMContentLoaded', () => {
    const { message, ...fields } = tell ?? {};
    if (message !== 'ordavioNotAuthorized') say('ordavioLoaded', { url: location.pathname });
    if (message) say(message, fields);
  });
  // A form takes its time, and its page is no longer what stands.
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
/** What leads back to its own page is no step of the way back. */
const sendFromHere = (form) =>
  fetch(form.action, { method: 'POST', body: new URLSearchParams(new FormData(form)) }).then(
    ({ url }) => location.replace(url),
    () => location.reload(),
  );
// A form that is on its way isn't sent twice.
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
