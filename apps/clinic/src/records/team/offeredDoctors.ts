type Doctor = { id: string };

export type DoctorOffer<Item extends Doctor> = {
  excludeMembershipId?: string | null;
  /** Stands first. */
  prioritizedMemberId?: string | null;
  /** Whether the record can be given to this doctor, as where one may only save one's own. */
  isOffered?: (doctor: Item) => boolean;
};

/** Who of the doctors is offered, and who first. */
export const offeredDoctors = <Item extends Doctor>(
  doctors: readonly Item[],
  { excludeMembershipId, prioritizedMemberId, isOffered = () => true }: DoctorOffer<Item>,
): Item[] => {
  const offered = doctors.filter((doctor) => doctor.id !== excludeMembershipId && isOffered(doctor));
  const isFirst = ({ id }: Doctor) => id === prioritizedMemberId;
  return [...offered.filter(isFirst), ...offered.filter((doctor) => !isFirst(doctor))];
};
