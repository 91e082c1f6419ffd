/*
 * Puts together the reply from which a page draws its menu: the items this visitor may see, their
 * texts and, for a signed-in patient, name and unread messages. The lists come first, because the
 * texts are chosen by the items in them.
 */
import type { FastifyRequest } from 'fastify';
import { initialsOf, type MenuReply } from '../../src/menu/menu-data';
import { languageOf } from '../http/languages';
import type { Patient } from '../world';
import { menuLists, type Visit } from './menu-lists';
import { menuTexts } from './menu-texts';

const unreadMessages = (patient: Patient): number =>
  patient.records('share').reduce((sum, { associatedDoctor }) => {
    // A share without a doctor or without a count adds 0, so counts of 2, none and 3 give 5.
    const { unreadMessages = 0 } = (associatedDoctor ?? {}) as { unreadMessages?: number };
    return sum + unreadMessages;
  }, 0);

function personalData(patient: Patient): MenuReply {
  // The profile may be missing or have no name, as for patients without an account.
  const [profile = {}] = patient.records('profile') as { firstName?: string; lastName?: string }[];
  const { firstName = '', lastName = '' } = profile;
  return {
    firstName,
    lastName,
    initials: initialsOf(firstName, lastName),
    countLabelsIds: {
      messages: 'menu-messages-count',
      conditions: 'menu-conditions-count',
      profileDropdown: 'menu-profile-count',
    },
    specific: { unreadMessagesCount: unreadMessages(patient) },
  };
}

interface Site extends Omit<Visit, 'patient'> {
  /** address of the service's own site */
  application: string;
}

/**
 * Without a patient the reply has no name or counts, and `countLabelsIds` is empty.
 */
export async function menuData(request: FastifyRequest, { application, ...site }: Site): Promise<MenuReply> {
  const patient = request.visitor;
  const componentsBuildData = menuLists({ ...site, patient });
  return {
    componentsBuildData,
    locals: await menuTexts(componentsBuildData, languageOf(request)),
    vemoraUrl: application,
    ...(patient ? personalData(patient) : { countLabelsIds: {} }),
  };
}
