/**
 * English vitals text, whose keys the other languages are checked against.
 */
export default {
  valuesAsTable: 'Values as a table',
};
