import { getNames } from '../../localization';
import type { ShellServices } from '../services';

type Needs = Pick<ShellServices, 'accountActions' | 'reports' | 'requests'>;

/** Fills and shows the sign-out menu that some sites put on the page. */
export async function showLogoutMenu(services: Needs): Promise<void> {
  const menu = document.getElementById('desktop-logout');
  if (!menu) return;
  const { name, initials } = getNames(await readName(services));
  for (const element of document.querySelectorAll('.signed-name')) element.textContent = name;
  for (const element of document.querySelectorAll('.signed-initials')) {
    element.textContent = initials;
    element.classList.toggle('km-profile', !name);
  }
  for (const element of document.querySelectorAll('.signout-action'))
    element.addEventListener('click', () => void services.accountActions.logout());
  menu.style.display = 'block';
}

/** Resolves with the patient's name. If the name can't be read, resolves with an empty text, so that the menu appears
 *  and the user can still sign out. */
async function readName({ reports, requests }: Needs): Promise<string> {
  try {
    const [profile] = await requests.getJSON<{ firstName?: string; lastName?: string }[]>('profile/all');
    return `${profile?.firstName ?? ''} ${profile?.lastName ?? ''}`.trim();
  } catch (error) {
    reports.trackError(error);
    return '';
  }
}
