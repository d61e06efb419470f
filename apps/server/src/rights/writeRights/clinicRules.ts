/*
 * Supplies the entries that writeRights.ts spreads into its lookup by table; dependent tables
 * borrow the resource of what they describe, as lab_services does with labs.
 */
import { always, byResource, categoryOf, type Rules } from './rule.ts';

/** The clinic's settings, and the catalogue that its work is described with. */
export const clinicRules: Rules = {
  organization_preferences: always('organization_settings.edit'),
  chairs: byResource('chairs'),
  treatment_labels: byResource('treatment_labels'),

  treatment_types: byResource('treatment_types'),
  treatment_type_organization_customizations: byResource('treatment_types'),
  treatment_type_categories: categoryOf('treatment_types'),
  // Both versions count, so a moved step answers for its old and new customization. Only a
  // customization that isNew confirms lowers this to the add permission.
  treatment_type_steps: ({ versions, isNew }) =>
    versions.map(({ treatment_type_organization_customizations_id: id }) =>
      id && isNew?.('treatment_type_organization_customizations', id) ? 'treatment_types.add' : 'treatment_types.edit',
    ),

  labs: byResource('labs'),
  lab_services: byResource('labs'),
  lab_service_categories: categoryOf('labs'),
};
