import { perStore } from '../store/perStore.ts';

export type StoredObject = {
  key: string;
  size_bytes: number;
  content_type: string;
  etag: string;
  arrived_at: string;
  /** The upload that brought it. */
  upload_id: string | null;
};

export type OpenUpload = { id: string; key: string; size_bytes: number; content_type: string; begun_at: string };

/** Which objects have arrived whole, and which are on their way. */
export const storedObjectsOf = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists objects (
      key text primary key, size_bytes integer not null, content_type text not null, etag text not null,
      arrived_at text not null, upload_id text
    ) strict, without rowid;
    create table if not exists object_uploads (
      id text primary key, key text not null, size_bytes integer not null, content_type text not null,
      begun_at text not null
    ) strict;
    create index if not exists object_uploads_by_key on object_uploads (key);
  `);
  const find = sqlite.prepare<[string], StoredObject>('select * from objects where key = ?');
  const add = sqlite.prepare<StoredObject>(
    'insert into objects values (@key, @size_bytes, @content_type, @etag, @arrived_at, @upload_id)',
  );
  const findUpload = sqlite.prepare<[string, string], OpenUpload>(
    'select * from object_uploads where id = ? and key = ?',
  );
  const addUpload = sqlite.prepare<OpenUpload>(
    'insert into object_uploads values (@id, @key, @size_bytes, @content_type, @begun_at)',
  );
  const removeUpload = sqlite.prepare('delete from object_uploads where id = ?');

  return {
    find: (key: string) => find.get(key),
    add: (object: StoredObject) => void add.run(object),
    findUpload: (id: string, key: string) => findUpload.get(id, key),
    addUpload: (upload: OpenUpload) => void addUpload.run(upload),
    removeUpload: (id: string) => void removeUpload.run(id),
  };
});
