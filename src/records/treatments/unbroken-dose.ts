/** The name of a medicine as it is shown: "8 mg" stays on one line. */
export const unbrokenDose = (name: string): string => name.replace(/(\d) /g, '$1\u00a0');
