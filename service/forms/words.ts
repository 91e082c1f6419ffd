/*
 * Holds the yes and no answers that the questionnaires share.
 */
import { text } from '../demo/texts';

export const YES = text('Yes', 'Ja', 'Да');
export const NO = text('No', 'Nein', 'Не');
/**
 * "Yes" must stay first, because conditions in the forms take it as `YES_OR_NO[0]`.
 */
export const YES_OR_NO = [YES, NO];
