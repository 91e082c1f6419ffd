// Settings of a clinic that runs the application under its own name. Every page loads this file first.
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
  // Replaces `old` by `new` in all texts of the application, except on the sign-in page.
  localReplacements: [{ old: 'Send new case', new: 'Ask our clinic' }],
  // Does the same on the sign-in page, which would show the name "Vemora" otherwise. The entries are applied in this
  // order, so longer names must come before shorter ones that they contain.
  signInReplacements: [
    { old: 'Vemora MD', new: 'Rosenhof Doctors' },
    { old: 'Vemora( for Patients| für Patienten| за пациенти)?', new: 'Rosenhof Clinic' },
    { old: 'support@vemora.example', new: 'help@rosenhof.example' },
  ],
};
// Address of the script that changes the application for patients who have signed in.
window.editionScript = '/m/clinic.js';
// Loads the clinic's colours. Browsers also read this file to show notifications. There is no page then, and no
// `document`, so nothing is loaded.
if (window.document) {
  // Some browsers show nothing until all styles for the screen have loaded. So these styles are for printing only until
  // they have loaded.
  const colours = Object.assign(document.createElement('link'), { rel: 'stylesheet', media: 'print' });
  colours.href = '/m/clinic.css';
  colours.onload = () => {
    colours.media = 'all';
  };
  document.body.append(colours);
}
