import { invite } from '../family/invitations';
import { newId, type World } from '../world';
import { addDemoPatient, awaitOwner } from './patient';
import { type Text, text } from './texts';

interface DemoLink {
  title: Text;
  address: string;
}

const address = (path: string, values: Record<string, string>) => `${path}?${new URLSearchParams(values)}`;

/** Links that would come from partners and in mails. All are new each time: most work only once. */
export function demoLinks(world: World, language: string): DemoLink[] {
  const { patient, securityKey } = addDemoPatient(world, language);
  const partnerLink = () => {
    const token = newId();
    world.partnerLinks.set(token, { patient, securityKey });
    return token;
  };
  const newcomer = { firstName: 'Nora', lastName: 'Lind' };
  const newAddress = () => `nora.lind.${newId().slice(-6)}@example.com`;
  const registration = {
    newRegistrationAccount: { realEmail: newAddress(), subId: newId() },
    isNewUser: true,
    loginInfo: { profileData: newcomer },
  };

  const waiting = addDemoPatient(world, language).patient;
  awaitOwner(world, waiting);

  return [
    {
      title: text('Sign in from a partner’s site', 'Anmelden von der Seite eines Partners', 'Вход от сайт на партньор'),
      address: address('/m/phone.html', { link: `/app-request/auth/${partnerLink()}` }),
    },
    {
      title: text(
        'Sign in from the booking partner',
        'Anmelden vom Buchungspartner',
        'Вход от партньора за записване на часове',
      ),
      address: address('/m/phone.html', { link: '/patient', ordavio: partnerLink() }),
    },
    {
      title: text(
        'A partner sends somebody new',
        'Ein Partner schickt jemand Neues',
        'Партньор изпраща нов потребител',
      ),
      address: address('/m/phone.html', {
        link: `/app-request/new-registration/${encodeURIComponent(JSON.stringify(registration))}`,
      }),
    },
    {
      title: text(
        'Activate a profile that waits for its owner',
        'Ein vorbereitetes Profil aktivieren',
        'Активиране на подготвен профил',
      ),
      address: `/m-login/?noredirect=true&profileActivation&${new URLSearchParams({ userId: waiting.id, email: waiting.email })}&name=Martha%20Jensen`,
    },
    {
      title: text(
        'Questions of a clinic before the sign-in',
        'Fragen einer Klinik vor der Anmeldung',
        'Въпроси на клиника преди входа',
      ),
      address: '/app-request/form-id/first-visit',
    },
    {
      title: text('Questions before a search', 'Fragen vor einer Suche', 'Въпроси преди търсене'),
      address: '/app-request/form-type/search',
    },
    {
      title: text('A doctor calls you', 'Ein Arzt ruft Sie an', 'Лекар Ви се обажда'),
      address: '/demo/doctor',
    },
    {
      title: text('The link of a doctor', 'Der Link einer Ärztin', 'Връзка към лекар'),
      address: '/viewdoctor/demo/PAPAS',
    },
    {
      title: text('A campaign: skin check', 'Eine Aktion: Hautcheck', 'Кампания: преглед на кожата'),
      address: '/app-request/new-case/campaign/skin-check',
    },
    {
      title: text('An invitation to a group', 'Eine Einladung in eine Gruppe', 'Покана в група'),
      address: '/app-request/join-group/diabetes',
    },
    {
      title: text('An invitation to the family', 'Eine Einladung in die Familie', 'Покана в семейството'),
      address: address('/m-login/', {
        noredirect: 'true',
        familyInvitationCode: invite(world, patient, { relationship: 5, relatedProfileEmail: newAddress() }),
        precreationData: JSON.stringify(newcomer),
      }),
    },
  ];
}
