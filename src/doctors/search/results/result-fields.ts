/** Names of the view model's fields with the results of each tab. Scripts of clinics use them as well. */
export const resultFields = {
  doctor: {
    list: 'doctor_list',
    isShown: 'doctor_listVisible',
    isSlow: 'doctor_searchLoaderVisible',
    hasMore: 'doctor_loadMoreVisible',
    problem: 'doctor_problem',
  },
  hospital: {
    list: 'hospital_list',
    isShown: 'hospital_listVisible',
    isSlow: 'hospital_searchLoaderVisible',
    hasMore: 'hospital_loadMoreVisible',
    problem: 'hospital_problem',
  },
} as const;
