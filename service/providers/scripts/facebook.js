let settings;

window.FB = {
  init(options) {
    settings = options;
  },
  login(done) {
    if (!settings) throw new Error('FB.login() called before FB.init()');
    ask(document.documentElement.lang).then((answer) =>
      done(
        answer
          ? { status: 'connected', authResponse: { accessToken: answer.token, userID: 'local', expiresIn: 3600 } }
          : { status: 'unknown', authResponse: null },
      ),
    );
  },
};
// Calls the page's `fbAsyncInit` after this script has run, as Facebook's real script does.
setTimeout(() => window.fbAsyncInit?.());
