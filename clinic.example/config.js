// The settings of a clinic that runs the application under its own name. Every page reads them first.
window.isWhiteLabel = true;
window.isVemoraCore = false;
window.clientConfig = {
  domainName: 'patients.rosenhof.example',
  productName: 'Rosenhof Clinic',
  mdProductName: 'Rosenhof Doctors',
  supportEmail: 'help@rosenhof.example',
  termsLink: () => 'https://rosenhof.example/terms',
  privacyPolicyLink: () => 'https://rosenhof.example/privacy',
};
window.featuresConfig = {
  ...window.featuresConfig,
  // Words of its own, in all texts of the application …
  localReplacements: [{ old: 'Send new case', new: 'Ask our clinic' }],
  // … and of the sign-in page, which says the maker's name otherwise. The longer ones come first.
  signInReplacements: [
    { old: 'Vemora MD', new: 'Rosenhof Doctors' },
    { old: 'Vemora( for Patients| für Patienten| за пациенти)?', new: 'Rosenhof Clinic' },
    { old: 'support@vemora.example', new: 'help@rosenhof.example' },
  ],
};
// What the application does differently once its patients are signed in.
window.editionScript = '/m/clinic.js';
// Its colours. Notifications read these settings, too, and have no page.
if (window.document) {
  // Until they are here they are for paper only: some browsers let the whole page wait for those of the screen.
  const colours = Object.assign(document.createElement('link'), { rel: 'stylesheet', media: 'print' });
  colours.href = '/m/clinic.css';
  colours.onload = () => {
    colours.media = 'all';
  };
  document.body.append(colours);
}
