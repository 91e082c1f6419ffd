/**
 * Lists the selectable languages; each loads its texts only once `install` is called.
 */
export const languages = [
  { id: 'en', name: 'English', install: () => import('../localization/pages/en') },
  { id: 'de', name: 'Deutsch', install: () => import('../localization/pages/de') },
  { id: 'bg', name: 'Български', install: () => import('../localization/pages/bg') },
];
