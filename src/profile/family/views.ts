/*
 * Holds the navigation definitions for the list of relatives, the form for editing one and two
 * screens with details. Each `screen` wraps a dynamic import in a function, so a component's code
 * is requested only when that function is called. Only the list asks for the tab strip.
 */
import { defineView } from '../../shell/navigation/view-service';

/** Views of the family. */
export const FamilyViews = {
  details: defineView({
    viewId: 'family',
    elementId: '#tabstrip-profile-family',
    screen: () => import('./list/FamilyScreen.vue'),
    transition: 'slide:left',
    hasTabStrip: true,
  }),
  addEditMember: defineView({
    viewId: 'family-member',
    elementId: '#profile-family-member',
    screen: () => import('./edit/FamilyMemberEditScreen.vue'),
    transition: 'slide:left',
  }),
  nestedMember: defineView({
    viewId: 'family-member-nested',
    elementId: '#profile-family-member-nested',
    screen: () => import('./details/NestedMemberScreen.vue'),
    transition: 'slide:left',
  }),
  individualMember: defineView({
    viewId: 'family-member-individual',
    elementId: '#profile-family-member-individual',
    screen: () => import('./details/RelatedProfileScreen.vue'),
    transition: 'slide:left',
  }),
};
