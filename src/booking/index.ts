export type { HomeForm } from './forms/home-forms';
export type { AppointmentsModule } from './sections/appointments-module';
export type { CalendarsModule } from './sections/calendars-module';
