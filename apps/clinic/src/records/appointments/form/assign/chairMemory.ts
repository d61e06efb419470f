import { KVStorage } from '#/library/storage/KVStorage';

const keyOf = (doctorId: string) => `last_chair_${doctorId}`;

/** What the appointment form remembers for somebody on this device. */
export const createAppointmentFormStorage = (userId: string) => new KVStorage(`${userId}.appointment_record_form`);

type Storage = Pick<KVStorage, 'getItem' | 'setItem' | 'removeItem'>;
type Id = string | null | undefined;

/** Remembers the chair with which the doctor's next appointment begins; without a chair, forgets the last one. */
export const rememberChairForDoctor = async (storage: Storage, doctorId: Id, chairId: Id): Promise<void> => {
  if (!doctorId) return;
  if (chairId) await storage.setItem(keyOf(doctorId), chairId);
  else await storage.removeItem(keyOf(doctorId));
};

export const recallChairForDoctor = async (storage: Storage, doctorId: Id): Promise<string | null> =>
  doctorId ? storage.getItem(keyOf(doctorId)) : null;
