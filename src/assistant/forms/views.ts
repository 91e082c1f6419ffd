import { formSelectValueView } from '../chat/select-value/view';
import { confirmationTextView, fillPersonDetailsView } from './person/views';
import { fillQuestionsView } from './questions/view';
import { medicalFormResultView } from './result/view';
import { searchTypeformView, typeformView } from './typeform/view';

/** The views of questionnaires. */
export const MedicalFormViews = {
  fillPersonDetailsView,
  confirmationTextView,
  fillQuestionsView,
  formSelectValueView,
  typeformView,
  searchTypeformView,
  medicalFormResultView,
};
