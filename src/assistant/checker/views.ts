/*
 * Defines the views that the checker's steps and view models navigate to. Each has its own symbol,
 * an element selector, a transition and a function that imports its screen, so a component is
 * loaded only when that function is called.
 */
import { defineView } from '../../shell/navigation/view-service';

/** Views of the symptom checker. */
export const BotViews = {
  opening: defineView({
    viewId: Symbol('opening'),
    elementId: '#bot-openinig',
    screen: () => import('./BotScreen.vue'),
    transition: 'slide:left',
  }),
  symptom: defineView({
    viewId: Symbol('symptom'),
    elementId: '#bot-add-symptom',
    screen: () => import('./symptoms/SymptomSearchScreen.vue'),
    transition: 'overlay:up',
  }),
  labTest: defineView({
    viewId: Symbol('labTest'),
    elementId: '#bot-add-lab-test',
    screen: () => import('./labs/LabTestSearchScreen.vue'),
    transition: 'overlay:up',
  }),
  labPanel: defineView({
    viewId: Symbol('labPanel'),
    elementId: '#bot-add-lab-panel',
    screen: () => import('./labs/LabPanelScreen.vue'),
    transition: 'slide:left',
  }),
  result: defineView({
    viewId: Symbol('result'),
    elementId: '#bot-result',
    screen: () => import('./results/ResultScreen.vue'),
    transition: 'slide:left',
  }),
  resultSummary: defineView({
    viewId: Symbol('resultSummary'),
    elementId: '#bot-result-summary',
    // `openSummary` passes its own view model here, so this screen works on the same instance as
    // the result.
    screen: () => import('./results/ResultSummaryScreen.vue'),
    transition: 'slide:left',
  }),
  detail: defineView({
    viewId: Symbol('detail'),
    elementId: '#bot-result-detail',
    // Opened with an async function instead of a finished view model, because the medical
    // information must be fetched first.
    screen: () => import('./results/ResultDetailScreen.vue'),
    transition: 'slide:left',
  }),
};
