import { listOrNull } from '#/library/lists/selections';
import { useCan } from '#/library/permissions/useCan';
import { PatientQuickFilterPopover } from '#/records/patients/filters/PatientQuickFilterPopover';
import type { AccountPill } from './AccountPills';

type Patients = {
  /** The tab's name, as "lab-transactions". */
  name: string;
  ids: readonly (string | null)[] | null;
  onChange: (ids: string[] | null) => void;
};

/** The pill that filters an account by patients; none for members who may not see the patients. */
export const usePatientsPill = ({ name, ids, onChange }: Patients): AccountPill[] => {
  if (!useCan({ on: 'patients', action: 'view' }).ok) return [];
  return [
    {
      kind: 'custom',
      key: 'patients',
      isActive: Boolean(ids?.length),
      render: (look) => (
        <PatientQuickFilterPopover
          {...look}
          queryName={`${name}:patient-filter`}
          selectedIds={ids?.filter((id) => id !== null)}
          onChange={(chosen) => onChange(listOrNull(chosen))}
          testIDPrefix={`${name}-patients`}
        />
      ),
    },
  ];
};
