import type { DirectoryDoctor } from '../../../src/doctors';
import { directory } from '../../demo/directory';
import { text } from '../../demo/texts';
import { newId } from '../../world';
import type { Card, Scene } from './card';

const PENDING = 1;
const WHERE = 'KOLEVA';

const entryOf = ({ doctorId, profileImageId, title, name, specialty, customSpecialty }: DirectoryDoctor) => ({
  userId: doctorId,
  profileImageId,
  title,
  name,
  specialty,
  customSpecialty,
});

function referralOf({ patient, share }: Scene) {
  const [profile = {}] = patient.records('profile') as { sex?: number; birthDate?: object; birthYear?: number }[];
  const { sex, birthDate, birthYear } = profile;
  return {
    messageTemplateId: 'referral-request-card',
    status: PENDING,
    patient: { name: `${share.firstName} ${share.lastName}`, sex, birthDate, birthYear },
    sendingDoctor: { userId: share.associatedDoctor?.doctorId },
    receivingDoctor: entryOf(directory.get(WHERE)!),
    originalPatientShareId: share._id,
  };
}

/** Asks the patient whether another doctor may take over. */
export const consent: Card = {
  words: text('referral', 'überweis', 'направлени'),
  write: (scene) => ({
    systemMessageType: 'referralConsentRequestMessage',
    message: scene.say(
      text(
        'I would like a colleague to look at your skin.',
        'Ich möchte, dass sich eine Kollegin Ihre Haut ansieht.',
        'Бих искала колежка да погледне кожата Ви.',
      ),
    ),
    customMessageData: {
      ...referralOf(scene),
      referralConsentId: newId(),
      note: scene.say(
        text(
          'She sees pictures of such rashes every day.',
          'Sie sieht täglich Bilder von solchen Ausschlägen.',
          'Тя всеки ден гледа снимки на такива обриви.',
        ),
      ),
    },
  }),
};

/** As doctors refer patients to each other. */
export const referral: Card = {
  write: (scene) => ({
    systemMessageType: 'referralRequestMessage',
    message: scene.say(text('Referral', 'Überweisung', 'Направление')),
    customMessageData: { ...referralOf(scene), referralPromptId: newId() },
  }),
};

/** Greets a patient who came by a referral. */
export const referredDoctor: Card = {
  write: ({ say }) => ({
    message: say(
      text('Your doctor has referred you to me.', 'Sie wurden an mich überwiesen.', 'Вашият лекар Ви насочи към мен.'),
    ),
    customMessageData: { messageTemplateId: 'referred-doctor-card' },
  }),
};
