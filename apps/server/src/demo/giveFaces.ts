/*
 * Draws a portrait for each colleague who has an account and a profile without a picture, stores
 * it as a PNG, and then links it to the profile. Drawing and storing come first and run side by
 * side; the database rows follow in one transaction together with the mark that the work is done.
 * A failure before that leaves the mark unset, so a later call starts over.
 */
import { APP_COLLECTIONS, objectPathOf } from '@quorvelane/domain/fileCollections';
import { reportFailure } from '../http/reportFailure.ts';
import type { Colleague } from '../sampleClinics/content/people.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange } from '../sync/applyChange.ts';
import { drawFace, type Look } from './drawFace.ts';
import { emailOf } from './team.ts';

/**
 * Only the width is given to `resize`; the height follows the proportions of the drawing.
 */
const SIZE = 512;

/** This member gets no picture, so that the letter in its place is seen, too. */
const FACELESS = 'second-doctor';

/**
 * Fixed looks, found by the colleague's `key`. They win over the look worked out from the index.
 */
const KNOWN: Readonly<Record<string, Look>> = {
  owner: { head: 'long', coat: true, skin: 0, hair: 1, cloth: 0, wall: 1 },
  doctor: { head: 'short', beard: 'full', coat: true, skin: 1, hair: 0, cloth: 3, wall: 0 },
  assistant: { head: 'scarf', skin: 0, hair: 0, cloth: 1, wall: 2 },
  receptionist: { head: 'scarf', glasses: true, skin: 1, hair: 0, cloth: 2, wall: 4 },
};

/**
 * Repeated entries set how often a look comes up: three of six are scarves.
 */
const WOMEN = ['scarf', 'bob', 'scarf', 'long', 'scarf', 'bun'] as const;
const MEN = ['short', 'curly', 'short', 'receding'] as const;
/**
 * Five entries against four heads for men, so the same pair of head and beard returns only after
 * twenty places. Three of five have no beard.
 */
const BEARDS = ['full', undefined, undefined, 'moustache', undefined] as const;

/**
 * The index is the place in the whole list of colleagues, so the same list gives the same looks.
 * At index 8 a man without a fixed look gets short hair, a moustache and glasses, since 8 % 4 is
 * 0, 8 % 5 is 3 and 8 % 7 is 1.
 */
const lookOf = ({ key, gender, roles }: Colleague, index: number): Look =>
  KNOWN[key] ?? {
    head: (gender === 'f' ? WOMEN[index % WOMEN.length] : MEN[index % MEN.length]) ?? 'short',
    beard: gender === 'f' ? undefined : BEARDS[index % BEARDS.length],
    glasses: index % 7 < 2,
    coat: roles.includes('doctor'),
    skin: index,
    hair: index * 3,
    cloth: index,
    wall: index,
  };

/** Gives the members their pictures, once for each database: who takes theirs away stays without. */
export const giveFaces = async (services: Services, colleagues: readonly Colleague[], now: Date): Promise<void> => {
  const { accounts, objects, rows, store } = services;
  if (store.remember('demo_faces', () => 'none') === 'given') return;
  const spec = APP_COLLECTIONS.profile_picture;
  const times = { created_at: now.toISOString(), updated_at: now.toISOString() };

  const drawFor = async (colleague: Colleague, index: number) => {
    const owner_user_id = accounts.findAccount({ email: emailOf(colleague) })?.id;
    const profile = rows.find('user_profiles', { user_id: owner_user_id })[0];
    // An empty list stands for no picture and vanishes in `flat()` below. A picture that a member
    // already has is never replaced here.
    if (!owner_user_id || !profile || profile.avatar_file_id || colleague.key === FACELESS) return [];
    const file = { id: stableId('demo-face', owner_user_id), organization_id: null, owner_user_id };
    // Loaded only once there is something to draw, so later starts that return early do without
    // it.
    const { default: sharp } = await import('sharp');
    const drawing = sharp(Buffer.from(drawFace(lookOf(colleague, index)))).resize(SIZE);
    // Stored before any row names it, so a failed upload leaves no profile pointing to a missing
    // file.
    await objects.put(file, await drawing.png({ palette: true }).toBuffer(), 'image/png');
    return [{ file, profile }];
  };

  try {
    // One failed drawing or upload rejects the whole batch, and then no rows are written for
    // anybody.
    const faces = (await Promise.all(colleagues.map(drawFor))).flat();
    // All awaiting is over by now. The mark and the rows are written together or not at all.
    store.transaction(() => {
      store.replace('demo_faces', 'given');
      for (const { file, profile } of faces) {
        const row = {
          ...file,
          ...times,
          collection: spec.id,
          storage_provider: 'supabase',
          storage_bucket: spec.bucket,
          storage_path: objectPathOf(file, spec),
          mime_type: 'image/png',
          num_retries: 0,
        };
        // The file's row comes before the profile that refers to it.
        applyChange(services, null, { table: 'files', id: file.id, row });
        const introduced = { ...profile, avatar_file_id: file.id };
        applyChange(services, null, { table: 'user_profiles', id: profile.id, row: introduced });
      }
    });
  } catch (error) {
    // A bucket that can't be reached must not keep the clinic closed; the next start tries again.
    reportFailure('Storing the faces of the demonstration', error);
  }
};
