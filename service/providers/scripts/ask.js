/** Opens the provider's page in a window of its own. Answers what it says; nothing when it was closed. */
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
      // The window of another provider may be open too.
      if (source !== opened) return;
      finish(data);
      opened.close();
    };
    const watch = setInterval(() => (!opened || opened.closed ? finish() : undefined), 300);
    addEventListener('message', listen);
  });
}
