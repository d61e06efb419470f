import { randomUUID } from 'node:crypto';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';

/** Whether the clinic offers a service that it has added itself. */
export const hasOwnServices = ({ rows }: Services, organization_id: string): boolean =>
  rows
    .find('treatment_types', { organization_id })
    .some(
      ({ id: treatment_type_id }) =>
        !rows
          .find('treatment_type_organization_customizations', { treatment_type_id, organization_id })
          .some(({ archived }) => archived),
    );

/** Shows or hides, in the clinic's lists, the services that all clinics share. */
export const showPublicServices = (
  services: Services,
  userId: string,
  organizationId: string,
  isShown: boolean,
): void => {
  const clinic = services.rows.read('organizations', organizationId);
  const show_public_treatment_types = Number(isShown);
  if (!clinic || (clinic.show_public_treatment_types ?? 1) === show_public_treatment_types) return;
  const row = { ...clinic, show_public_treatment_types, updated_at: new Date().toISOString() };
  applyChange(services, { userId, batchId: randomUUID() }, { table: 'organizations', id: organizationId, row });
};
