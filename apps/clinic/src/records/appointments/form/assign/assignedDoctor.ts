import { parseRoles } from '@quorvelane/domain/permissions';

type Doctor = { id: string; created_at?: string | null; roles?: string | null };

const byEntry = (one: Doctor, other: Doctor) => {
  const [first = '', second = ''] = [one.created_at ?? '', other.created_at ?? ''];
  return first < second ? -1 : Number(first > second);
};

/** The default doctor of a clinic: the one who joined first, owners before others. */
export const primaryDoctor = <Item extends Doctor>(doctors: readonly Item[]): Item | undefined => {
  const sorted = [...doctors].sort(byEntry);
  return sorted.find(({ roles }) => parseRoles(roles).includes('owner')) ?? sorted[0];
};

type Opened = {
  isNew: boolean;
  currentValue: string | null | undefined;
  viewerMemberId: string | null | undefined;
  /** The doctor of the treatment for which the patient comes. */
  treatmentDoctorId?: string | null;
  doctors: readonly Doctor[];
  canAssignOthers: boolean;
};

/** The doctor to put into a form where nobody has chosen one; undefined leaves the field as it is. */
export const resolveInitialAssignedDoctor = ({
  isNew,
  currentValue,
  viewerMemberId,
  treatmentDoctorId,
  doctors,
  canAssignOthers,
}: Opened): string | undefined => {
  if (!isNew) return undefined;
  if (!canAssignOthers) return viewerMemberId ?? undefined;
  if (currentValue) return undefined;
  const find = (memberId: string | null | undefined) => doctors.find(({ id }) => id === memberId);
  return (find(treatmentDoctorId) ?? find(viewerMemberId) ?? primaryDoctor(doctors))?.id;
};

/** Whoever may book only for themselves has nothing to choose. */
export const shouldShowAssignedDoctorField = (canAssignOthers: boolean, doctorCount: number) =>
  canAssignOthers && doctorCount > 0;
