/** Groups of events that the patient can show or hide in a history, with the numbers of their types. */
export const ActionTypeGroups = {
  conditions: [10, 20, 30, 40],
  symptoms: [50, 60, 70, 80],
  treatments: [110, 120, 130, 140],
  vitals: [150, 160, 170, 180, 190, 200, 210, 220, 230],
};

export type ActionGroup = keyof typeof ActionTypeGroups;

export const actionGroups = Object.keys(ActionTypeGroups) as ActionGroup[];
