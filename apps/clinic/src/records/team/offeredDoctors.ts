type Doctor = { id: string };

export type DoctorOffer<Item extends Doctor> = {
  excludeMembershipId?: string | null;
  /** Stands first. */
  prioritizedMemberId?: string | null;
  /** Whether the record can be given to this doctor, as where one may only save one's own. */
  isOffered?: (doctor: Item) => boolean;
  /** What speaks against a doctor, in a word or two: the others come before them. */
  noteOf?: (doctor: Item) => string | undefined;
};

/** Who of the doctors is offered, and who first. */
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
