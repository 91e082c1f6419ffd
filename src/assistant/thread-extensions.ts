/** What the assistant brings to conversations, each by the name of its part. */
export { medicalForms as medicalFormService } from './forms/conversation/extension';
export { assistantExtension as assistantService } from './thread/extension';
