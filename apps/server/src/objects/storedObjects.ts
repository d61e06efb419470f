import { perStore } from '../store/perStore.ts';

export type StoredObject = {
  key: string;
  size_bytes: number;
  content_type: string;
  etag: string;
  arrived_at: string;
  /** The upload that brought it. */
  upload_id: string | null;
  /** 1 once a `files` row was found for the object. */
  is_claimed: 0 | 1;
};

export type NewObject = Omit<StoredObject, 'arrived_at' | 'is_claimed'>;

export type OpenUpload = { id: string; key: string; size_bytes: number; content_type: string; begun_at: string };

/** `asked_at`: since when devices know that the file's bytes are lost. */
type RestoredFile = { id: string; asked_at: string | null };

/** Which objects have arrived whole, which are on their way, and which are to be deleted. */
export const storedObjectsOf = perStore(({ sqlite }) => {
  const find = sqlite.prepare<[string], StoredObject>('select * from objects where key = ?');
  const add = sqlite.prepare<NewObject & { arrived_at: string }>(
    `insert into objects values (@key, @size_bytes, @content_type, @etag, @arrived_at, @upload_id, 0)
     on conflict do nothing`,
  );
  const findUnclaimed = sqlite.prepare<[string], StoredObject>(
    'select * from objects where is_claimed = 0 and arrived_at < ?',
  );
  const claim = sqlite.prepare('update objects set is_claimed = 1 where key = ?');

  const findUpload = sqlite.prepare<[string, string], OpenUpload>(
    'select * from object_uploads where id = ? and key = ?',
  );
  const findUploadsOf = sqlite.prepare<[string], OpenUpload>('select * from object_uploads where key = ?');
  const findOldUploads = sqlite.prepare<[string], OpenUpload>('select * from object_uploads where begun_at < ?');
  const addUpload = sqlite.prepare<OpenUpload>(
    'insert into object_uploads values (@id, @key, @size_bytes, @content_type, @begun_at)',
  );
  const removeUpload = sqlite.prepare('delete from object_uploads where id = ?');

  // "." stands between an object's key and what was made of it, and "/" comes next.
  const withRenditions = "key = @key or (key > @key || '.' and key < @key || '/')";
  const release = [
    `insert or ignore into object_removals select @key union select key from objects where ${withRenditions}`,
    `delete from objects where ${withRenditions}`,
  ].map((sql) => sqlite.prepare<{ key: string }>(sql));
  const findRemovals = sqlite.prepare<[], string>('select key from object_removals').pluck();
  const removed = sqlite.prepare('delete from object_removals where key = ?');

  const addRestored = sqlite.prepare('insert or ignore into returned_files (id) values (?)');
  const findRestored = sqlite.prepare<[], RestoredFile>('select id, asked_at from returned_files');
  const noteAsked = sqlite.prepare('update returned_files set asked_at = ? where id = ?');
  const removeRestored = sqlite.prepare('delete from returned_files where id = ?');

  return {
    find: (key: string) => find.get(key),
    add: (object: NewObject) => void add.run({ ...object, arrived_at: new Date().toISOString() }),
    /** Objects that arrived before `time`, and for which no `files` row was found yet. */
    findUnclaimed: (time: string) => findUnclaimed.all(time),
    claim: (key: string) => void claim.run(key),

    findUpload: (id: string, key: string) => findUpload.get(id, key),
    findUploadsOf: (key: string) => findUploadsOf.all(key),
    findOldUploads: (time: string) => findOldUploads.all(time),
    addUpload: (upload: OpenUpload) => void addUpload.run(upload),
    removeUpload: (id: string) => void removeUpload.run(id),

    /** Forgets the object and its renditions; the storage deletes them later. */
    release: (key: string) => {
      for (const statement of release) statement.run({ key });
    },
    addRestored: (fileId: string) => void addRestored.run(fileId),
    /** Files of which a device has brought the row back. Their bytes may be lost. */
    restored: () => findRestored.all(),
    noteAsked: (fileId: string) => void noteAsked.run(new Date().toISOString(), fileId),
    removeRestored: (fileId: string) => void removeRestored.run(fileId),

    removals: () => findRemovals.all(),
    removed: (key: string) => void removed.run(key),
  };
});
