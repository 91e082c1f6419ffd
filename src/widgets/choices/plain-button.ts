export { IonButton as default } from '@ionic/vue';
