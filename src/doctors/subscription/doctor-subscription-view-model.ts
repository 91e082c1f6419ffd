import type { SubscriptionDef } from '../../payments';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';
import { type PlanDetails, planDetails } from './plan-details';

export interface DoctorSubscriptionViewModel extends PlanDetails {}

/** View model of the patient's subscription to a doctor: how many consultations are left, and until when it is
 *  valid. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: `setSubscriptionDetails` writes all details
export class DoctorSubscriptionViewModel extends ViewModel<{ newSubscription: object }> {
  profilePic = '';
  initials = '';
  doctorName = '';
  /** name of the person to whom the subscription belongs; empty for accounts without family members */
  person = '';
  subscriptionDef: SubscriptionDef = {};

  constructor(
    private readonly services: Pick<Services, 'priceService'>,
    doctor: DoctorRecord,
  ) {
    super();
    this.setSubscriptionDetails(doctor);
  }

  setSubscriptionDetails(doctor: DoctorRecord): void {
    const { initials, name: doctorName, originalShare, patientInitials, profilePic, subscriptionDef = {} } = doctor;
    const person = patientInitials && originalShare.firstName;
    Object.assign(this, { doctorName, initials, person, profilePic, subscriptionDef });
    Object.assign(this, planDetails(this.services, originalShare.currentSubscription!));
  }

  onNewSubscription(): void {
    this.trigger('newSubscription', {});
  }
}
