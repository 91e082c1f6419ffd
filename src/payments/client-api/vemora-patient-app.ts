import { NamedBusEvent } from './named-bus-event';
import { PaymentsLib } from './payments-lib';

type Customize = () => void;

/** Global object for scripts of clinics, which fill `UIConfig`, listen to `Events`, and start payments. */
export class VemoraPatientApp {
  customizeFunction?: Customize;

  /** Settings for the cards of appointments and prescriptions in conversations. They are read each time a card is
   *  drawn. */
  readonly UIConfig = {
    appointmentsUIConfig: {
      aptCardActions: [] as object[],
      aptDangerTextConfig: { text: '', hidden: (_appointment: object) => true },
    },
    conclusionsUIConfig: {
      prescriptionsUIConfig: {
        prescriptionActions: [] as object[],
        medicineFields: [] as object[],
        prescriptionFields: [] as object[],
      },
    },
  };

  readonly Lib = { Payments: new PaymentsLib() };
  readonly FilesLib = {};

  readonly Events = {
    Prescriptions: {
      listClick: new NamedBusEvent('prescriptionList.click'),
      listViewRender: new NamedBusEvent('prescriptionList.render'),
      prescriptionViewRender: new NamedBusEvent('prescriptionView.render'),
    },
    Messages: { threadViewRender: new NamedBusEvent('messages.threadViewRender') },
    Ordavio: { ordavioPaymentRequested: new NamedBusEvent('ordavio.ordavioPaymentRequested') },
    Payment: {
      onPaymentResult: new NamedBusEvent('payment.onPaymentResult'),
      onDoctorConsultationPaymentResult: new NamedBusEvent('payment.onDoctorConsultationPaymentResult'),
    },
    MedicalForms: { beforeShowMedicalForm: new NamedBusEvent('medicalForms.beforeShowMedicalForm') },
    Profile: {
      afterUpdateDoctorView: new NamedBusEvent('profile.afterUpdateDoctorView'),
      afterValidateNames: new NamedBusEvent('profile.afterValidateNames'),
    },
  };

  /** Sets the function that customizes the application. It is called once, after all features have loaded. */
  registerUICustomization(customize: Customize): void {
    this.customizeFunction = customize;
  }

  callUICustomization(): void {
    this.customizeFunction?.();
  }
}

/** Returns the page's global variable `VemoraPatientApp`. The first call creates it. */
export function clientApi(): VemoraPatientApp {
  const page = globalThis as { VemoraPatientApp?: VemoraPatientApp };
  page.VemoraPatientApp ??= new VemoraPatientApp();
  return page.VemoraPatientApp;
}
