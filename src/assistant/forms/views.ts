import { formSelectValueView } from '../chat/select-value/view';
import { confirmationTextView, fillPersonDetailsView } from './person/views';
import { fillQuestionsView } from './questions/view';
import { medicalFormResultView } from './result/view';
import { searchTypeformView, typeformView } from './typeform/view';

/** Views for filling in and reading forms. */
export const MedicalFormViews = {
  fillPersonDetailsView,
  confirmationTextView,
  fillQuestionsView,
  formSelectValueView,
  typeformView,
  searchTypeformView,
  medicalFormResultView,
};
