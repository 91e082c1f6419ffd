/*
 * Builds the icon and text pairs that describe a doctor from the page's details, in a fixed order,
 * and drops those without a text.
 */
import { counted, texts } from '../../localization';
import type { DoctorDetails } from './doctor-details';

interface DoctorFact {
  /** SVG path of the icon, 24 by 24 */
  icon: string;
  text: string;
}

const icons = {
  approved:
    'M12 2l2.4 2.2 3.2-.4.9 3.1 2.8 1.7-1.2 3 1.2 3-2.8 1.7-.9 3.1-3.2-.4L12 21.2 9.6 19l-3.2.4-.9-3.1-2.8-1.7 1.2-3-1.2-3 2.8-1.7.9-3.1 3.2.4zM8.5 11.7l2.5 2.5 4.6-4.7',
  experience: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM12 7.5V12l3 2',
  institution: 'M5 21V4.5h9V21M14 10h5v11M3 21h18M8 8.5h3M8 12.5h3M8 16.5h3',
  languages: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18zM3.5 9.5h17M3.5 14.5h17M12 3c-5 5-5 13 0 18 5-5 5-13 0-18z',
  location:
    'M12 21.5c4.5-5 7-8.6 7-11.7a7 7 0 1 0-14 0c0 3.1 2.5 6.7 7 11.7zM12 7.3a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5z',
};

/** Returns the facts that a doctor's page lists, such as languages and experience. Unknown ones are left out. */
export function factsOf(doctor: DoctorDetails): DoctorFact[] {
  const { approved, experience, institutionText, languagesText, locationText } = doctor;
  // The result keeps the order of this array. An experience of 0 or undefined becomes an empty
  // text, so the filter removes it and no line about 0 years appears. The other texts come ready
  // from the details, and an empty or missing one is removed in the same way.
  return [
    {
      icon: icons.experience,
      text: experience ? counted(experience, texts.fewYearsExperience, texts.yearsExperience) : '',
    },
    { icon: icons.approved, text: approved ? texts.vemoraApproved : '' },
    { icon: icons.institution, text: institutionText },
    { icon: icons.location, text: locationText },
    { icon: icons.languages, text: languagesText },
  ].filter(({ text }) => text);
}
