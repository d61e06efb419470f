/*
 * Wires the shared account payment layer to one lab. The work still owed for comes from the
 * payables query, `canPay` decides row by row whether the member may pay for it, and the two lab
 * functions check the form and write the payment. A failed submit is logged here.
 */
import { useMemo } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { createBuildLabLeftQuery } from '#/records/labs/labAccount/createBuildLabLeftQuery';
import { useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { NON_OWN_TREATMENT_EXPENSE_DENIED, useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import {
  AccountPaymentLayer,
  type AccountPaymentProps,
} from '#/screens/transactions/accounts/quickPayment/AccountPaymentLayer';
import type { PayablesSource } from '#/screens/transactions/accounts/quickPayment/payables';
import { createBuildLabPayableItemsQuery } from './createBuildLabPayableItemsQuery';
import { submitLabQuickPayment } from './submitLabQuickPayment';
import { validateLabQuickPayment } from './validateLabQuickPayment';

const logger = createLogger('LabPaymentLayer');

type Props = AccountPaymentProps & { labId: string };

/** Pays a lab one amount, divided among the work that it is owed for. */
export function LabPaymentLayer({ labId, ...layer }: Props) {
  const { organizationId } = layer;
  const { db } = useSystem();
  const viewer = useTreatmentViewer();
  const { canAddFor } = useTreatmentTransactionGates();
  // The query builders inside are new functions on each call, so without the memo each render
  // would hand the layer a different source. The lab is not in `key`; the layer learns of it
  // through `account`.
  const source = useMemo<PayablesSource>(
    () => ({
      key: [organizationId, viewer],
      buildLeftQuery: createBuildLabLeftQuery(labId),
      // The layer chooses currency, preselected row and ids; the lab, the organization and the
      // viewer are spread last, so they win over options of the same name.
      createBuildQuery: (options) => createBuildLabPayableItemsQuery({ ...options, labId, organizationId, viewer }),
      // A payment for lab work belongs to the work's treatment, and takes the same right as other money of it.
      canPay: (row) => canAddFor(row.assigned_organization_member_id),
      refusal: NON_OWN_TREATMENT_EXPENSE_DENIED,
    }),
    [labId, organizationId, viewer, canAddFor],
  );
  // `layer` is spread first so that the props below it win. On submit only `items` is renamed, and
  // the other details pass through as they are.
  return (
    <AccountPaymentLayer
      {...layer}
      account={{ kind: 'lab', id: labId }}
      source={source}
      validate={validateLabQuickPayment}
      submit={({ items, ...details }) => submitLabQuickPayment(db, { itemAmountsById: items, ...details })}
      onFailure={(error) => logger.error('submit lab payment failed', error)}
    />
  );
}
