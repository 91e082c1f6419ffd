// All parts in one module, which the build turns into one file. Otherwise the first screen would have to wait for a
// dozen small files.

export { default as SubmitButton } from '../../shell/parts/ActionButton.vue';
export { default as CheckField } from '../../shell/parts/CheckField.vue';
export { default as EntryField } from '../../shell/parts/EntryField.vue';
export { default as EntryFrame } from '../../shell/parts/EntryFrame.vue';
export { default as CodeField } from './CodeField.vue';
export { default as LanguageButton } from './LanguageButton.vue';
export { LinkedText } from './linked-text';
export { default as PasswordForm } from './PasswordForm.vue';
export { default as PersonMark } from './PersonMark.vue';
export { default as ProductLogo } from './ProductLogo.vue';
export { default as ProviderButton } from './ProviderButton.vue';
export { default as ResendLink } from './ResendLink.vue';
export { default as SignInForm } from './SignInForm.vue';
export { default as SignInPage } from './SignInPage.vue';
export { default as UsernameField } from './UsernameField.vue';
