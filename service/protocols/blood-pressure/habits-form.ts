/** Questionnaire for the care protocol. Placeholders such as `{salt}` are replaced by the protocol's own texts. */
export const habitsForm = {
  id: 'habits',
  formName: '{habits}',
  patientDetails: { skip: true },
  questions: [
    { id: 'salt', type: 'singlechoice', q: '{salt}', choices: ['{rarely}', '{sometimes}', '{often}'] },
    { id: 'stress', type: 'singlechoice', q: '{stress}', choices: ['{rarely}', '{sometimes}', '{often}'] },
    { type: 'freetext', q: '{why}', condition: { id: 'stress', eq: '{often}' } },
    { type: 'freetext', q: '{sport}' },
  ],
};
