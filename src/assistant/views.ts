import { MedicalFormViews } from './forms/views';

export const assistantViews = Object.values(MedicalFormViews);
