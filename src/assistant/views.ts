import { formSelectValueView } from './chat/select-value/view';

export const assistantViews = [formSelectValueView];
