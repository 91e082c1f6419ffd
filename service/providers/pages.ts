import { inLanguage, type Text, text } from '../demo/texts';
import { escaped, scriptValue, smallPage } from '../site/document';
import type { World } from '../world';
import { isMember, memberAddress, nameOf, newcomerAddress, type OtherProvider, tokenOf } from './people';

const CHOOSE = text('Choose an account', 'Konto auswählen', 'Изберете акаунт');
const MEMBER = text('Has an account at Vemora', 'Hat schon ein Konto bei Vemora', 'Има акаунт във Vemora');
const NEWCOMER = text('New to Vemora', 'Neu bei Vemora', 'Нов потребител на Vemora');
const OTHER = text('Another e-mail address', 'Andere E-Mail-Adresse', 'Друг имейл адрес');
const CONTINUE = text('Continue', 'Weiter', 'Напред');
const NOTE = text(
  'This page stands in for {0}. No password is needed.',
  'Diese Seite vertritt {0}. Ein Passwort ist nicht nötig.',
  'Тази страница замества {0}. Не е нужна парола.',
);

const names: Record<OtherProvider, string> = {
  google: 'Google',
  apple: 'Apple',
  facebook: 'Facebook',
  nobrix: 'Nobrix',
};

/** Query of the provider's page. It is sent again together with the chosen account. */
export type AuthorizeQuery = Partial<Record<'redirect_uri' | 'response_mode' | 'language' | 'email', string>>;

const STYLE = `<style>
  form { display: grid; gap: .75rem; margin-top: 1.5rem }
  button, input { box-sizing: border-box; width: 100%; padding: .85rem 1rem; border: 1px solid #8888; border-radius: 12px; background: none; color: inherit; font: inherit; text-align: start }
  button { font-weight: 600; cursor: pointer } small { display: block; font-weight: 400 }
</style>`;

/** Page on which people choose an account. There is no password here, unlike on the provider's real page. */
export function choosePage(world: World, provider: OtherProvider, query: AuthorizeQuery, language: string): string {
  const say = (value: Text) => escaped(inLanguage(value, language));
  const person = (email: string, hint: Text) => {
    const { firstName, lastName } = nameOf(email);
    return `<button name="email" value="${escaped(email)}">${escaped(`${firstName} ${lastName}`)}<small>${escaped(email)}<br>${say(hint)}</small></button>`;
  };
  const kept = Object.entries(query).map(
    ([name, value]) => `<input type="hidden" name="${escaped(name)}" value="${escaped(String(value))}">`,
  );
  const body = `${STYLE}
<p>${say(NOTE).replace('{0}', names[provider])}</p>
<form>${kept.join('')}${person(memberAddress(world, provider, language), MEMBER)}${person(newcomerAddress(), NEWCOMER)}</form>
<form>${kept.join('')}<label>${say(OTHER)}<input type="email" name="email" required></label><button>${say(CONTINUE)}</button></form>`;
  return smallPage({ language, title: inLanguage(CHOOSE, language), body });
}

/** Page that sends the chosen account back: to the window that opened this one, or by a form to the service's own
 *  site. */
export function answerPage(world: World, provider: OtherProvider, email: string, query: AuthorizeQuery): string {
  const token = tokenOf(provider, email);
  if (query.response_mode === 'form_post')
    return `<!doctype html><form method="post" action="${escaped(query.redirect_uri ?? '')}"><input type="hidden" name="id_token" value="${escaped(token)}"></form><script>document.forms[0].submit()</script>`;
  // Providers send the name only at the first sign-in.
  const answer = { token, ...(!isMember(world, provider, email) && { user: { email, name: nameOf(email) } }) };
  return `<!doctype html><script>opener.postMessage(${scriptValue(answer)}, location.origin)</script>`;
}
