type Doctor = { id: string };

export type DoctorOffer<Item extends Doctor> = {
  excludeMembershipId?: string | null;
  /** The member who is listed first. */
  prioritizedMemberId?: string | null;
  /** Whether the record can be assigned to this doctor; some members may save only their own records. */
  isOffered?: (doctor: Item) => boolean;
  /** A short note about why a doctor doesn't fit, such as an absence. Doctors with a note come last. */
  noteOf?: (doctor: Item) => string | undefined;
};

/** Filters and sorts the doctors that a picker offers. */
export const offeredDoctors = <Item extends Doctor>(
  doctors: readonly Item[],
  { excludeMembershipId, prioritizedMemberId, isOffered = () => true, noteOf = () => undefined }: DoctorOffer<Item>,
): (Item & { note?: string })[] => {
  const offered = doctors
    .filter((doctor) => doctor.id !== excludeMembershipId && isOffered(doctor))
    .map((doctor) => ({ ...doctor, note: noteOf(doctor) }));
  const rankOf = ({ id, note }: (typeof offered)[number]) => (id === prioritizedMemberId ? 0 : note ? 2 : 1);
  return offered.sort((one, other) => rankOf(one) - rankOf(other));
};
