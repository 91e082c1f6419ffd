/** Numbers of the report views. Buttons name their report by its number in `data-report`. */
export const reportViews = {
  reportPicker: 0,
  conditionDensity: 1,
  symptomFrequency: 2,
  treatmentEfficiency: 3,
  treatmentEfficiencyOptions: 4,
  conditionsHistory: 5,
  conditionInsights: 6,
} as const;
