/** State of the connection between the patient and a doctor. */
export const DoctorStatus = {
  Waiting: 1,
  Accepted: 2,
  Rejected: 3,
  Canceled: 4,
  Completed: 5,
  RequestSent: 6,
  RequestTaken: 7,
} as const;

export type DoctorStatus = (typeof DoctorStatus)[keyof typeof DoctorStatus];
