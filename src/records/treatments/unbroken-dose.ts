/** Returns the name of a medicine with non-breaking spaces after numbers, so that "8 mg" stays on one line. */
export const unbrokenDose = (name: string): string => name.replace(/(\d) /g, '$1\u00a0');
