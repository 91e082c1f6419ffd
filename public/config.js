// Settings of this deployment, loaded before anything else. Whatever is missing here has the value of
// src/config/page-configuration.ts. Write globals, for instance:
//
//   window.vemoraEnvironment = 'staging';
//   window.featuresConfig = { timezoneSupport: true };
