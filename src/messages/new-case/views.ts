/*
 * Defines the views for the steps of a new case: questions, photos, specialty and message. Each
 * view ties an id to an element's selector and to a screen that is imported when `screen` is
 * called. The questions share one screen component, as do the views of each photo step, so only
 * ids and selectors tell them apart.
 */
import { defineView } from '../../shell/navigation/view-service';

/**
 * The selector is in lower case: `askBirthYear` gives `#additional-question-askbirthyear`.
 */
const question = (name: string) =>
  defineView({
    viewId: Symbol(`additionalQuestion_${name}`),
    elementId: `#additional-question-${name.toLowerCase()}`,
    screen: () => import('./questions/AdditionalQuestionScreen.vue'),
    transition: 'slide:left',
  });

/**
 * `AdditionalQuestionsWizard` looks these up by a question's `key`, so a new key needs an entry
 * here.
 */
export const questionViews = {
  askingFor: question('askingFor'),
  askGender: question('askGender'),
  askBirthYear: question('askBirthYear'),
};

const choosePhoto = (viewId: string, elementId: string) =>
  defineView({
    viewId,
    elementId,
    screen: () => import('./photos/SelectPhotoScreen.vue'),
    transition: 'slide:left',
  });

const usePhoto = (viewId: string, elementId: string) =>
  defineView({
    viewId,
    elementId,
    screen: () => import('./photos/UsePhotoScreen.vue'),
    transition: 'slide:left',
  });

export const photoViews = {
  selectCloseImage: choosePhoto('selectCloseImage', '#select-close-image'),
  useCloseImage: usePhoto('useCloseImage', '#use-close-image'),
  selectOverviewImage: choosePhoto('selectOverviewImage', '#select-overview-image'),
  useOverviewImage: usePhoto('useOverviewImage', '#use-overview-image'),
};

export const caseViews = {
  selectSpecialty: defineView({
    viewId: Symbol('selectSpecialty'),
    elementId: '#select-specialty',
    screen: () => import('./specialty/SelectSpecialtyScreen.vue'),
    transition: 'slide:left',
  }),
  newMessage: defineView({
    viewId: Symbol('newMessage'),
    elementId: '#new-message',
    screen: () => import('../new-message/message/NewMessageScreen.vue'),
    transition: 'slide:left',
  }),
};
