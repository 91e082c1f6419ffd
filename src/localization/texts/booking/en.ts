/** Booking appointments, beside the texts that conversations and doctors have of them. */
export default {
  /** of a narrow tab */
  bookingTab: 'Book',
};
