/*
 * Declares the views of the doctor search as shared definitions, each joining a unique symbol and
 * an element selector to the component that draws the view. The components are imported inside
 * functions, so loading these definitions doesn't itself load the screens. Only the landing view
 * is persistent and has the tab strip, while the others slide in from the left.
 */
import { defineView } from '../../shell/navigation/view-service';

/** Views of the doctor search, by the names that scripts of clinics use. */
export const SearchViews = {
  search: defineView({
    viewId: Symbol('search'),
    elementId: '#tabstrip-search',
    screen: () => import('./landing/SearchSectionScreen.vue'),
    isPersistent: true,
    hasTabStrip: true,
  }),
  findDoctorView: defineView({
    viewId: Symbol('findDoctorView'),
    elementId: '#find-doctor',
    screen: () => import('./results/FindDoctorScreen.vue'),
    transition: 'slide:left',
  }),
  findDoctorFilter: defineView({
    viewId: Symbol('findDoctorFilter'),
    elementId: '#find-doctor-filter',
    screen: () => import('./filters/DoctorFilterScreen.vue'),
    transition: 'slide:left',
  }),
  specialtyFilter: defineView({
    viewId: Symbol('specialtyFilter'),
    elementId: '#specialty-filter',
    screen: () => import('./filters/SpecialtyFilterScreen.vue'),
    transition: 'slide:left',
  }),
  specialtyFilterAll: defineView({
    viewId: Symbol('specialtyFilterAll'),
    elementId: '#specialty-filter-all',
    // The same component as for `specialtyFilter`, so a change to that screen affects both views.
    screen: () => import('./filters/SpecialtyFilterScreen.vue'),
    transition: 'slide:left',
  }),
};
