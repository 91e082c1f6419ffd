/** Texts for booking appointments. Some more are in the tables for conversations and for doctors. */
export default {
  /** label of a narrow tab, so it must be short */
  bookingTab: 'Book',
};
