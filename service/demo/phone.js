// The parts of a phone that open links, for trying them in a browser: the page takes itself for the phone's application.
const query = new URLSearchParams(location.search);
const path = query.get('link');
query.delete('link');

window.cordova = {};
window.universalLinks = {
  subscribe: (_event, open) => open({ path, params: Object.fromEntries(query) }),
};

// The phone is ready before any script asks.
const listen = document.addEventListener.bind(document);
document.addEventListener = (name, handler, ...options) =>
  name === 'deviceready' ? setTimeout(handler) : listen(name, handler, ...options);
