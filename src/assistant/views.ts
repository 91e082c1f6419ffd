/*
 * Joins the views of the medical forms and the symptom checker in one list.
 */
import { BotViews } from './checker/views';
import { MedicalFormViews } from './forms/views';

export const assistantViews = [...Object.values(MedicalFormViews), ...Object.values(BotViews)];
