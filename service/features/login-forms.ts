import { loginForms as forms } from '../demo/login-forms';
import type { Feature } from '.';

const FORM_ID = 'form-id';
const cookieOf = (name: string) => `appRequest-${name}`;

/** Forms that a clinic asks new patients to fill in. A form is shown only to patients who come by a link that names
 *  it. */
export const loginForms: Feature = (app) => {
  for (const name of [FORM_ID, 'form-skip'])
    app.get<{ Params: { value: string } }>(`/app-request/${name}/:value`, ({ params }, reply) =>
      reply.setCookie(cookieOf(name), params.value, { path: '/' }).redirect('/m-login/?noredirect=true'),
    );

  app.get('/api/v1/getLoginFormsDoctor/*', ({ cookies }) =>
    forms.filter(({ id }) => id === cookies[cookieOf(FORM_ID)]),
  );
  for (const kind of ['Confirmation', 'Skip']) app.get(`/api/v1/getLoginForms${kind}/*`, () => []);
};
