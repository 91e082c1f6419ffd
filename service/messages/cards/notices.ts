/*
 * Writes the messages that tell patients about the practice and the application: notices,
 * subscriptions, campaigns, the assistant's greeting and the list of apps. The cards return fields
 * of a message with the texts already in the patient's language. What the conversation knows about
 * the doctor decides whether some of them have full content. `apps` is the exception in that
 * writing it also installs something for a person.
 */
import { spoken, text } from '../../demo/texts';
import { memberOf } from '../../family/member-of';
import { protocols } from '../../protocols';
import { installProtocol } from '../../protocols/installed';
import { sign } from '../../protocols/sign';
import { newId } from '../../world';
import { findingOf } from '../findings';
import { type Card, notPrepared } from './card';

export const notice: Card = {
  words: text('notice', 'Hinweis', 'известие'),
  write: ({ say }) => ({
    isSystemMessageCard: true,
    message: say(
      text(
        'We are closed on public holidays.\nIn an emergency call 112.',
        'An Feiertagen haben wir geschlossen.\nIm Notfall rufen Sie die 112 an.',
        'В празнични дни не работим.\nПри спешност се обадете на 112.',
      ),
    ),
  }),
};

/**
 * Has no `words`, so a patient can't call it up by name; the word "subscription" belongs to
 * `plans`.
 */
export const subscription: Card = {
  write: ({ say }) => ({
    uiMessageType: 'subscription-msg',
    message: say(
      text(
        'Your subscription has begun: 10 consultations within a year.',
        'Ihr Abonnement hat begonnen: 10 Konsultationen in einem Jahr.',
        'Абонаментът Ви започна: 10 консултации за една година.',
      ),
    ),
  }),
};

export const plans: Card = {
  words: text('subscription', 'Abonnement', 'абонамент'),
  // Only whether the doctor has a subscription setting matters, not what it holds. The default
  // `{}` lets a conversation without a doctor end in `notPrepared` instead of an error. Within
  // this function `plans` means that setting and hides the exported card.
  write: ({ say, share: { associatedDoctor: { doctorSubscriptionSetting: plans } = {} } }) => ({
    message: say(
      plans
        ? text(
            'You find the subscriptions that I offer on my page: tap my name above our conversation.',
            'Welche Abonnements ich anbiete, steht auf meiner Seite: Tippen Sie über unserem Gespräch auf meinen Namen.',
            'Абонаментите ми са на моята страница: натиснете името ми над разговора.',
          )
        : notPrepared,
    ),
  }),
};

export const campaign: Card = {
  words: text('campaign', 'Kampagne', 'кампания'),
  // With a website the campaign has two messages, without one only the first. They stay texts in
  // all languages until `map(say)` picks the patient's.
  write: ({ say, share: { associatedDoctor: { doctorWebsite: website } = {} } }) => ({
    campaign: {
      name: say(text('Open week', 'Woche der offenen Tür', 'Седмица на отворените врати')),
      visible: true,
      messages: [
        text(
          'Come and see us from Monday to Friday, without an appointment.',
          'Lernen Sie uns von Montag bis Freitag kennen, ohne Termin.',
          'Елате да се запознаем от понеделник до петък, без записан час.',
        ),
        ...(website ? [text(`More on ${website}`, `Mehr auf ${website}`, `Повече на ${website}`)] : []),
      ].map(say),
    },
  }),
};

export const assistant: Card = {
  words: text('assistant', 'Assistent', 'асистент'),
  // The greeting is nested in the message and has an id of its own, but shares the time of the
  // scene.
  write: ({ date, say }) => ({
    assistantMessage: {
      welcome: true,
      skip: true,
      _id: newId(),
      _date: date,
      messages: [
        text(
          'Hello, I’m your doctor’s assistant',
          'Hallo, ich bin der Assistent der Praxis',
          'Здравейте, аз съм асистентът на Вашия лекар',
        ),
        text(
          'Please take the starting test while you wait for an answer',
          'Machen Sie bitte den Eingangstest, während Sie auf Antwort warten',
          'Моля, направете началния тест, докато чакате отговор',
        ),
      ].map(say),
    },
  }),
};

/** Message that lists the apps which the doctor has added for the person. If there is a care protocol for the person's
 *  illness, it is installed and is one of these apps. */
export const apps: Card = {
  words: text('apps', 'Apps', 'приложения'),
  // The protocol is installed as part of writing, so calling this is not free of effects. A
  // finding may be missing or have no app; then nothing is installed.
  write(scene) {
    const { patient, say, share } = scene;
    const key = findingOf(scene)?.app;
    // In a conversation about a family member the protocol is installed for that member, not for
    // the patient who holds the conversation. The texts below still use the patient's language,
    // since it is the patient who reads them.
    if (key) installProtocol(share.childId ? memberOf(patient, share.childId) : patient, key);
    // Without a key no protocol that has one matches, and the list holds just the appointments.
    const ofField = protocols
      .filter(({ entry }) => entry.key === key)
      .map(({ entry: { color, icon, name, shortDescription } }) => ({
        key,
        name: spoken(name, patient.language),
        shortDescription: spoken(shortDescription, patient.language),
        icon,
        color,
      }));
    // Isn't taken from `protocols` and doesn't depend on the finding, so the message lists at
    // least this one app. It is the only entry here with a `tabName`.
    const appointments = {
      key: 'appointments',
      tabName: 'appointments',
      name: say(text('Appointments', 'Termine', 'Часове')),
      shortDescription: say(text('All in one place', 'Alle an einem Ort', 'Всички на едно място')),
      icon: sign('M4 5h16v15H4zM4 10h16M8 2.5V7M16 2.5V7'),
      color: '#2a6fdb',
    };
    return {
      customMessageData: {
        messageTemplateId: 'app-install-message-template',
        protocols: [...ofField, appointments],
      },
    };
  },
};

/** Message which says that a doctor has taken the patient's case. */
export const taken: Card = {
  // Sets only a flag and carries no text, and without `words` it can't be called up by a patient's
  // message.
  write: () => ({ requestTaken: true }),
};
