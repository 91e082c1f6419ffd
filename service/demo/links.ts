/*
 * Turns each demo link into a path on the site, in some cases after preparing the demo's world for
 * it. `open` gets the world, a patient and a security key; the entries that need them store a
 * token, an invitation or a call first, and then put the matching id into the path. That order
 * matters, because the path carries only a key to what was stored. Other entries return a fixed
 * path and leave the world alone.
 */
import { connectionsOf } from '../doctors/connections';
import { invite } from '../family/invitations';
import { call } from '../messages/cards/calls';
import { Conversation } from '../messages/conversation';
import { sendOnArrival } from '../messages/doctor';
import { newId, type Patient, type World } from '../world';
import { awaitOwner, newcomer, type SecurityRecord } from './patient';
import { type Text, text } from './texts';

interface Opened {
  world: World;
  /** patient who was created only for this link */
  patient: Patient;
  /**
   * Goes into the world together with the patient when a partner link is made, so that the token
   * leads to both.
   */
  securityKey: SecurityRecord;
}

interface DemoLink {
  title: Text;
  /** True if the link is for patients who are signed in. The demo then signs the patient in before it opens the
   *  link. */
  isForPatients?: boolean;
  /**
   * Returns a path without a host. It can change the world, so a second call is not a repetition:
   * it can create a second token or invitation.
   */
  open(opened: Opened): string;
}

/**
 * Encodes the values, so that a link with its own slashes stays a single value: `/patient` becomes
 * `link=%2Fpatient`.
 */
const address = (path: string, values: Record<string, string>) => `${path}?${new URLSearchParams(values)}`;

const partnerLink = ({ world, patient, securityKey }: Opened): string => {
  const token = newId();
  world.partnerLinks.set(token, { patient, securityKey });
  return token;
};

const newAddress = () => `nora.lind.${newId().slice(-6)}@example.com`;

/** Examples of links that come from partners and in mails. Each link is created when it is opened, because most work
 *  only once. */
export const demoLinks: Record<string, DemoLink> = {
  partner: {
    title: text('Sign in from a partner’s site', 'Anmelden von der Seite eines Partners', 'Вход от сайт на партньор'),
    open: (opened) => address('/m/phone.html', { link: `/app-request/auth/${partnerLink(opened)}` }),
  },
  booking: {
    title: text(
      'Sign in from the booking partner',
      'Anmelden vom Buchungspartner',
      'Вход от партньора за записване на часове',
    ),
    // Here the token is a parameter of its own beside `link`, while the partner entry above has it
    // inside the path of `link`.
    open: (opened) => address('/m/phone.html', { link: '/patient', ordavio: partnerLink(opened) }),
  },
  newcomer: {
    title: text('A partner sends somebody new', 'Ein Partner schickt jemand Neues', 'Партньор изпраща нов потребител'),
    open: () => {
      const registration = {
        newRegistrationAccount: { realEmail: newAddress(), subId: newId() },
        isNewUser: true,
        loginInfo: { profileData: newcomer },
      };
      // The JSON is encoded twice: here, so that its quotes and slashes stay within one path
      // segment, and again in `address`. Whoever reads `link` from the query gets a path in which
      // the JSON is still encoded once.
      const link = `/app-request/new-registration/${encodeURIComponent(JSON.stringify(registration))}`;
      return address('/m/phone.html', { link });
    },
  },
  activation: {
    title: text(
      'Activate a profile that waits for its owner',
      'Ein vorbereitetes Profil aktivieren',
      'Активиране на подготвен профил',
    ),
    open: ({ world, patient }) => {
      awaitOwner(world, patient);
      const { id: userId, email, customData } = patient;
      const values = new URLSearchParams({ userId, email, name: String(customData.profileName) });
      // `URLSearchParams` writes a space as `+` and a real plus as `%2B`, so the replacement
      // changes only spaces: `a b+c` becomes `a+b%2Bc`, then `a%20b%2Bc`.
      return `/m-login/?noredirect=true&profileActivation&${String(values).replaceAll('+', '%20')}`;
    },
  },
  questions: {
    title: text(
      'Questions of a clinic before the sign-in',
      'Fragen einer Klinik vor der Anmeldung',
      'Въпроси на клиника преди входа',
    ),
    open: () => '/app-request/form-id/first-visit',
  },
  family: {
    title: text('An invitation to the family', 'Eine Einladung in die Familie', 'Покана в семейството'),
    open: ({ world, patient }) =>
      address('/m-login/', {
        noredirect: 'true',
        familyInvitationCode: invite(world, patient, { relationship: 5, relatedProfileEmail: newAddress() }),
        precreationData: JSON.stringify(newcomer),
      }),
  },
  call: {
    title: text('A doctor calls you', 'Ein Arzt ruft Sie an', 'Лекар Ви се обажда'),
    isForPatients: true,
    open: ({ patient }) => {
      // Uses the patient's first connection, so the patient needs at least one; without it, `find`
      // gets `undefined` as the id.
      const conversation = Conversation.find(patient, connectionsOf(patient)[0]?._id);
      sendOnArrival(conversation, call);
      return `/app-request/open-share/${conversation.share._id}`;
    },
  },
  doctor: {
    title: text('The link of a doctor', 'Der Link einer Ärztin', 'Връзка към лекар'),
    isForPatients: true,
    open: () => '/viewdoctor/demo/PAPAS',
  },
  search: {
    title: text('Questions before a search', 'Fragen vor einer Suche', 'Въпроси преди търсене'),
    isForPatients: true,
    open: () => '/app-request/form-type/search',
  },
  campaign: {
    title: text('A campaign: skin check', 'Eine Aktion: Hautcheck', 'Кампания: преглед на кожата'),
    isForPatients: true,
    open: () => '/app-request/new-case/campaign/skin-check',
  },
  group: {
    title: text('An invitation to a group', 'Eine Einladung in eine Gruppe', 'Покана в група'),
    isForPatients: true,
    open: () => '/app-request/join-group/diabetes',
  },
};
