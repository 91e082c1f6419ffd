/*
 * Builds everything that is shown about a group from its raw record: a name, rows of pictures and
 * prepared participants. Each participant first gets display details, then the user and the
 * excluded members are filtered out, and the name and pictures come from those who remain. The
 * record itself isn't changed; the results are spread over a copy. Malformed data can make the
 * preparation throw, and `groupDetailsOf` then falls back to `emptyGroupChatDetails`.
 */
import { config } from '../../config';
import { calendar, doctorHelper, fill, getNames, nomenclature, texts } from '../../localization';
import type {
  Avatar,
  GroupChat,
  GroupChatDetails,
  Participant,
  ParticipantData,
  PreparedParticipant,
} from '../model/group-chat';

/** Maximum number of members in a list of names or a row of pictures. */
export const VISIBLE_COUNT = 5;

const isActive = ({ isExcluded }: Participant): boolean => !isExcluded;

/** Returns the group with all names and pictures that are shown. Members without data are left out. */
export function prepareGroupChatDetails(group: GroupChat, userId?: string): GroupChatDetails {
  const participants = (group.participants ?? []).flatMap(prepareParticipant);
  // `allOthers` keeps excluded members, while names and pictures use only the active ones in
  // `others`.
  const allOthers = getOthers(participants, userId);
  const others = allOthers.filter(isActive);
  const hidesParticipants = Boolean(group.settings?.withoutChatParticipantsInfo);
  const isAnonymous = Boolean(group.isAnonymousChat);
  const otherAvatars = hidesParticipants
    ? []
    : others.slice(0, VISIBLE_COUNT).map((one) => avatarOf(one, isAnonymous && !one.isDoctor));
  // Searches all participants, so this can also be the user.
  const first = participants.find(isActive);
  // Counts the pictures that are really shown. If participants are hidden the count is 0, which
  // also empties `chatAvatars` and turns off `shouldShowPatientAvatars`.
  const hasSeveral = otherAvatars.length > 1;
  return {
    ...group,
    participants,
    allOthers,
    chatName: group.groupChatName || nameOf(group, others),
    otherAvatars,
    anonymousAvatars: isAnonymous && !hidesParticipants && first ? [avatarOf(first), { isAnonymous: true }] : [],
    chatAvatars: hasSeveral ? otherAvatars : [],
    shouldShowPatientAvatars: hasSeveral && !isAnonymous,
    chatLink: `${config.vemoraDomainUrl}/invite?code=${group.groupChatCode}`,
  };
}

/** Returns the group without names and pictures, in case its details can't be created. */
export const emptyGroupChatDetails = (group: GroupChat): GroupChatDetails => ({
  ...group,
  participants: [],
  allOthers: [],
  chatName: '',
  otherAvatars: [],
  anonymousAvatars: [],
  chatAvatars: [],
  shouldShowPatientAvatars: false,
  chatLink: '',
});

/** Returns all participants except the user. Family members count as other participants. */
export const getOthers = <Member extends Participant>(participants: Member[], userId?: string): Member[] =>
  participants.filter(({ participantId }) => String(participantId) !== String(userId));

/**
 * Expects `others` without the user and without excluded members. It is used only if the group has
 * no name of its own.
 */
function nameOf({ isDiscussionChat }: GroupChat, others: PreparedParticipant[]): string {
  if (!others.length) return isDiscussionChat ? texts.discussionLabel : texts.groupChatLabel;
  const names = others
    .slice(0, VISIBLE_COUNT)
    .map(({ participantDetails: { name, participantRealName, shortName } }) => shortName || participantRealName || name)
    .join(', ');
  // For 7 others this is 2, so five names are followed by "and 2 more". For 5 or fewer it isn't
  // positive, and the names stand alone.
  const count = others.length - VISIBLE_COUNT;
  return count > 0 ? fill(texts.groupChatNamesAndMore, { names, count }) : names;
}

function avatarOf({ isDoctor, participantDetails, ...participant }: PreparedParticipant, isAnonymous = false): Avatar {
  return {
    initials: participantDetails.initials,
    avatarId: pictureOf(participant),
    isDoctor: Boolean(isDoctor),
    ...(isAnonymous && { isAnonymous }),
  };
}

/**
 * Gives for example `d1-7` for participant `d1` with picture `7`, or an empty string without a
 * picture.
 */
const pictureOf = ({ participantData, participantId }: Participant): string =>
  participantData?.profileImageId ? `${participantId}-${participantData.profileImageId}` : '';

/**
 * Returns a list of one or none, so that `flatMap` drops participants without data.
 */
function prepareParticipant(participant: Participant): PreparedParticipant[] {
  const { isDoctor, participantData: data } = participant;
  if (!data) return [];
  const participantDetails = isDoctor
    ? { ...doctorHelper.getDoctorDetails(data), avatarId: pictureOf(participant) }
    : patientDetails(data);
  return [{ ...participant, participantDetails }];
}

/**
 * `participantRealName` keeps the name as it was sent, even if empty, while `name` falls back to
 * the anonymous label. The parts of `genderAndAge` are compared with an empty string, because a
 * plain truth check would also drop an age of 0.
 */
function patientDetails(data: ParticipantData): PreparedParticipant['participantDetails'] {
  const name = data.name || texts.anonymous;
  return {
    name,
    participantRealName: data.name,
    initials: getNames(name).initials,
    genderAndAge: [nomenclature.getText('sex', data.sex), ageOf(data)].filter((part) => part !== '').join(', '),
    avatarId: '',
  };
}

/**
 * Returns the age in years, or an empty string if no year is known. Someone born on 15 June 2000
 * is 23 on 14 June 2024 and 24 a day later. A missing day or month counts as 1. With only
 * `birthYear`, the age is the difference between the years.
 */
function ageOf({ birthDate, birthYear }: ParticipantData, now = calendar.now()): number | '' {
  if (birthDate?.year) {
    const { day = 1, month = 1, year } = birthDate;
    const hadBirthday = now.getMonth() + 1 > month || (now.getMonth() + 1 === month && now.getDate() >= day);
    return now.getFullYear() - year - (hadBirthday ? 0 : 1);
  }
  return birthYear ? now.getFullYear() - birthYear : '';
}
