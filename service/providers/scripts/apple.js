/**
 * Offers Apple's browser sign-in through the window that `ask` opens. `init` must run before
 * `signIn`, which returns the `state` stored there.
 */
let settings;

window.AppleID = {
  auth: {
    init(options) {
      settings = options;
    },
    async signIn() {
      const answer = await ask(document.documentElement.lang);
      if (!answer) throw { error: 'popup_closed_by_user' };
      const authorization = { code: 'local', id_token: answer.token, state: settings.state };
      return { authorization, ...(answer.user && { user: answer.user }) };
    },
  },
};
