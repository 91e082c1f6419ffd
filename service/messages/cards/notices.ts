import { text } from '../../demo/texts';
import { newId } from '../../world';
import type { Card } from './card';

export const notice: Card = {
  words: text('notice', 'hinweis', 'известие'),
  write: ({ say }) => ({
    isSystemMessageCard: true,
    message: say(
      text(
        'The practice is closed on Friday.\nIn an emergency call 112.',
        'Die Praxis ist am Freitag geschlossen.\nIm Notfall rufen Sie 112 an.',
        'В петък кабинетът е затворен.\nПри спешност се обадете на 112.',
      ),
    ),
  }),
};

export const subscription: Card = {
  words: text('subscription', 'abonnement', 'абонамент'),
  write: ({ say }) => ({
    uiMessageType: 'subscription-msg',
    message: say(
      text(
        'Your subscription has begun: 10 consultations within a year.',
        'Ihr Abonnement hat begonnen: 10 Beratungen in einem Jahr.',
        'Абонаментът Ви започна: 10 консултации за една година.',
      ),
    ),
  }),
};

export const campaign: Card = {
  words: text('campaign', 'kampagne', 'кампани'),
  write: ({ say }) => ({
    campaign: {
      name: say(text('Heart week', 'Herzwoche', 'Седмица на сърцето')),
      visible: true,
      messages: [
        text(
          'One in three people doesn’t know that their blood pressure is too high.',
          'Jeder dritte Mensch mit hohem Blutdruck weiß nichts davon.',
          'Всеки трети човек с високо кръвно не знае за това.',
        ),
        text(
          'Come and have it measured from Monday to Friday, without an appointment.',
          'Kommen Sie von Montag bis Freitag ohne Termin zum Messen.',
          'Елате да го измерим от понеделник до петък, без записан час.',
        ),
        text(
          'More on https://heart-centre.example/week',
          'Mehr auf https://heart-centre.example/week',
          'Повече на https://heart-centre.example/week',
        ),
      ].map(say),
    },
  }),
};

export const assistant: Card = {
  words: text('assistant', 'assistent', 'асистент'),
  write: ({ date, say }) => ({
    assistantMessage: {
      welcome: true,
      skip: true,
      _id: newId(),
      _date: date,
      messages: [
        text(
          'Hello, I’m your doctor’s assistant',
          'Hallo, ich bin der Assistent Ihrer Ärztin',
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

/** The doctor added two care protocols to the patient's home page. */
export const apps: Card = {
  words: text('apps', 'apps', 'приложени'),
  write: ({ say }) => ({
    customMessageData: {
      messageTemplateId: 'app-install-message-template',
      protocols: [
        {
          key: 'blood-pressure',
          name: say(text('Blood pressure diary', 'Blutdrucktagebuch', 'Дневник за кръвно')),
          shortDescription: say(
            text('Measure, note, see the trend', 'Messen, notieren, Verlauf sehen', 'Мерете, записвайте, следете'),
          ),
          icon: 'heart',
          color: '#c8453b',
        },
        {
          key: 'appointments',
          tabName: 'appointments',
          name: say(text('Appointments', 'Termine', 'Часове')),
          shortDescription: say(text('All in one place', 'Alle an einem Ort', 'Всички на едно място')),
          icon: 'calendar',
          color: '#2a6fdb',
        },
      ],
    },
  }),
};

/** A doctor takes a case that was sent to all. */
export const taken: Card = {
  write: () => ({ requestTaken: true }),
};
