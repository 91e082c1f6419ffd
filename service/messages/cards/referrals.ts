/*
 * Builds the cards that send a patient on to another doctor. `consent` takes the specialty and the
 * texts from the finding for the patient, while `referral` uses a fixed specialty and text. Both
 * pass the specialty to `referralOf`, which picks the receiving doctor from the directory and
 * combines that entry with the patient's data. The share is only read here.
 */
import type { AssociatedDoctor, DirectoryDoctor } from '../../../src/doctors';
import { directory } from '../../demo/directory';
import { type Specialty, specialtyOf } from '../../demo/property-tags';
import { text } from '../../demo/texts';
import { isAway } from '../../doctors/away';
import { newId } from '../../world';
import { findingOf } from '../findings';
import { type Card, notPrepared, personOf, type Scene } from './card';

const PENDING = 1;

/** Returns the doctor of the specialty `field` to whom the patient is referred. */
function colleagueOf({ doctorId, doctorLocation }: AssociatedDoctor, field: Specialty): DirectoryDoctor {
  // Leaves out the sending doctor, hospitals, doctors who have to approve connections, and doctors
  // who are away. One matching code is enough for a doctor with several specialties; a doctor
  // without any never matches.
  const colleagues = [...directory.values()].filter(
    (doctor) =>
      doctor.doctorId !== doctorId &&
      !doctor.isHospital &&
      !doctor.connectApproval &&
      !isAway(doctor.awayMode) &&
      doctor.specialty?.some((code) => specialtyOf(code) === field),
  );
  // A booking site outweighs the location: a doctor elsewhere with a booking site scores 2 and
  // comes before a local one without it, who scores 1. Both together give 3.
  const meritsOf = ({ bookingSite, location }: DirectoryDoctor) =>
    (bookingSite ? 2 : 0) + (location === doctorLocation ? 1 : 0);
  // The sort is stable, so doctors with equal scores keep the order of the directory. At least one
  // doctor must match, because `entryOf` can't read the fields of `undefined`.
  return colleagues.toSorted((one, other) => meritsOf(other) - meritsOf(one))[0]!;
}

const entryOf = ({ doctorId, profileImageId, title, name, specialty, customSpecialty }: DirectoryDoctor) => ({
  userId: doctorId,
  profileImageId,
  title,
  name,
  specialty,
  customSpecialty,
});

function referralOf(scene: Scene, field: Specialty) {
  const { share } = scene;
  const [profile = {}] = personOf(scene).records('profile') as {
    sex?: number;
    birthDate?: object;
    birthYear?: number;
  }[];
  // Without a profile, these three stay undefined. The name in the card doesn't depend on the
  // profile, because it comes from the share.
  const { sex, birthDate, birthYear } = profile;
  return {
    messageTemplateId: 'referral-request-card',
    status: PENDING,
    patient: { name: `${share.firstName} ${share.lastName}`, sex, birthDate, birthYear },
    sendingDoctor: { userId: share.associatedDoctor?.doctorId },
    receivingDoctor: entryOf(colleagueOf(share.associatedDoctor ?? {}, field)),
    originalPatientShareId: share._id,
  };
}

/** Asks the patient whether another doctor may take over. */
export const consent: Card = {
  words: text('referral', 'Überweisung', 'направление'),
  write(scene) {
    const { say } = scene;
    const referral = findingOf(scene)?.referral;
    // Without a finding there is neither a specialty nor a text for the request, so the patient
    // gets a plain message instead of a card.
    if (!referral) return { message: say(notPrepared) };
    return {
      systemMessageType: 'referralConsentRequestMessage',
      message: say(referral.message),
      customMessageData: {
        ...referralOf(scene, referral.to),
        referralConsentId: newId(),
        note: say(referral.note),
      },
    };
  },
};

/** Referral that one doctor sends to another. */
export const referral: Card = {
  write: (scene) => ({
    systemMessageType: 'referralRequestMessage',
    message: scene.say(text('Referral', 'Überweisung', 'Направление')),
    customMessageData: { ...referralOf(scene, 'dermatology'), referralPromptId: newId() },
  }),
};

/** Greeting for a patient who was referred to this doctor. */
export const referredDoctor: Card = {
  write: ({ say }) => ({
    message: say(
      text('Your doctor has referred you to me.', 'Sie wurden an mich überwiesen.', 'Вашият лекар Ви насочи към мен.'),
    ),
    customMessageData: { messageTemplateId: 'referred-doctor-card' },
  }),
};
