/** For each tab, the names of the view model's fields that hold its results and their state. Scripts of clinics use
 *  these fields as well. */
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
