/** Opens the provider's page in a new window. Resolves with its answer, or with `undefined` if the window was
 *  closed. */
// biome-ignore lint/correctness/noUnusedVariables: the script of a provider follows in the same file
function ask(language = '') {
  const address = new URL('auth/authorize', folder);
  address.searchParams.set('language', language);
  const opened = open(address, '_blank', 'popup,width=480,height=640');
  return new Promise((resolve) => {
    const finish = (answer) => {
      clearInterval(watch);
      removeEventListener('message', listen);
      resolve(answer);
    };
    const listen = ({ data, source }) => {
      // Ignores messages from the windows of other providers.
      if (source !== opened) return;
      finish(data);
      opened.close();
    };
    const watch = setInterval(() => (!opened || opened.closed ? finish() : undefined), 300);
    addEventListener('message', listen);
  });
}
