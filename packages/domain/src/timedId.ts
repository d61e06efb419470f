/**
 * A UUID of version 7: the time, then what is left of a `random` one. Rows that were made one after the other lie
 * together in each table and index, so a device that stores a whole clinic writes half as much.
 */
export const timedId = (random: string, time: number): string => {
  const digits = time.toString(16).padStart(12, '0');
  return `${digits.slice(0, 8)}-${digits.slice(8)}-7${random.slice(15)}`;
};
