/** Texts for booking appointments. Further ones are among those of conversations and doctors. */
export default {
  /** label of a narrow tab */
  bookingTab: 'Book',
};
