/** Whether the person who holds this device could unlock it; "unavailable" where it has no lock to ask. */
export type OwnerCheck = (title: string) => Promise<'confirmed' | 'cancelled' | 'unavailable'>;
