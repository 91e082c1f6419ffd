// Simulates the parts of a phone that open links, so that the page in a browser behaves like the phone's application.
const query = new URLSearchParams(location.search);
const path = query.get('link');
query.delete('link');

window.cordova = {};
window.universalLinks = {
  subscribe: (_event, open) => open({ path, params: Object.fromEntries(query) }),
};

// Calls a listener of `deviceready` as soon as it is added, because the simulated phone is always ready.
const listen = document.addEventListener.bind(document);
document.addEventListener = (name, handler, ...options) =>
  name === 'deviceready' ? setTimeout(handler) : listen(name, handler, ...options);
