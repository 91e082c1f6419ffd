// What a clinic writes into `config.js` of its deployment, to run the application under its own name.
window.isWhiteLabel = true;
window.isVemoraCore = false;
window.clientConfig = {
  domainName: 'patients.rosenhof.example',
  productName: 'Rosenhof Clinic',
  mdProductName: 'Rosenhof Doctors',
  supportEmail: 'help@rosenhof.example',
};
// Words of its own, in all texts.
window.featuresConfig = {
  ...window.featuresConfig,
  localReplacements: [{ old: 'Send new case', new: 'Ask our clinic' }],
};
// The file `white/clinic.js` beside the application's.
window.editionScript = '/m/white/clinic.js';
