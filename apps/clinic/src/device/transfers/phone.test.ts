/*
 * Runs the phone's transfers and file store against a fake of the system's downloader, while the
 * files themselves are really written to disk. A test plays the system's part in two ways: through
 * `onStart`, which is called for each started task, or by putting tasks into `system.tasks` as if
 * a former run had left them. What is still in that list afterwards shows which tasks were
 * stopped.
 */
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { Directory, Paths } from '../files/fixtures/expoFileSystem';
import { openUserFiles, purgeAttachmentsForUser } from '../files/index.ts';
import { backgroundDownloader, cloudUploader } from './index.ts';

type Listener = (event: object) => void;
type Options = { id: string; url: string; source?: string; destination?: string; metadata: object };

/** The system's tasks. They last when the application ends. */
const system = vi.hoisted(() => {
  // Must be hoisted, since the factories of `vi.mock` run before the rest of this module and refer
  // to it.
  const tasks: FakeTask[] = [];
  class FakeTask {
    state = 'PENDING';
    heard: Record<string, Listener> = {};
    options: Options;
    constructor(options: Options) {
      this.options = options;
      // A task is listed from its creation, not from its start, so one that never began is found
      // and stopped as well.
      tasks.push(this);
    }
    get id() {
      return this.options.id;
    }
    get metadata() {
      return this.options.metadata;
    }
    /**
     * Stands above the four fields that call it, because class fields are set in order. It returns
     * the task, so calls can be chained as with the real one.
     */
    on = (name: string) => (listener: Listener) => {
      this.heard[name] = listener;
      return this;
    };
    begin = this.on('begin');
    progress = this.on('progress');
    done = this.on('done');
    error = this.on('error');
    start() {
      // Only uploads have a `source`. The two names matter: `findTask` and
      // `getExistingDownloadTasks` go on only with tasks in the states they know.
      this.state = this.options.source ? 'UPLOADING' : 'DOWNLOADING';
      started(this);
    }
    async stop() {
      tasks.splice(tasks.indexOf(this), 1);
    }
  }
  // Does nothing until a test sets its own, which then stays in place until the next one is set.
  let started = (_task: FakeTask) => {};
  return {
    tasks,
    FakeTask,
    onStart: (listener: (task: FakeTask) => void) => {
      started = listener;
    },
  };
});
vi.mock('@kesha-antonov/react-native-background-downloader', () => ({
  setConfig: () => {},
  completeHandler: () => {},
  createDownloadTask: (options: Options) => new system.FakeTask(options),
  createUploadTask: (options: Options) => new system.FakeTask(options),
  getExistingDownloadTasks: async () => system.tasks.filter(({ options }) => options.destination),
  getExistingUploadTasks: async () => system.tasks.filter(({ options }) => options.source),
}));
vi.mock('expo-file-system', () => import('../files/fixtures/expoFileSystem'));
// On Android a download is written beside its destination and moved when it is whole. With iOS
// here, the download test would not go that way.
vi.mock('react-native', () => ({ Platform: { OS: 'android' } }));
vi.mock('./ongoingNotifications', () => ({ ongoingNotifications: { isSupported: false } }));
vi.mock('react-native-mmkv', () => {
  const stores = new Map<string, Map<string, string>>();
  const createMMKV = ({ id }: { id: string }) => {
    // Opening a store again under the same id finds its former content, as after a restart of the
    // application.
    const texts = stores.get(id) ?? new Map<string, string>();
    stores.set(id, texts);
    return {
      getString: (key: string) => texts.get(key),
      getAllKeys: () => [...texts.keys()],
      set: (key: string, text: string) => texts.set(key, text),
      remove: (key: string) => texts.delete(key),
      clearAll: () => texts.clear(),
    };
  };
  return { createMMKV };
});

const USER = 'rana';
const SCAN = 'patient_document/scan';
const files = openUserFiles(USER);

const stage = async (text: string) => {
  const picked = `${Paths.cache.path}/picked`;
  writeFileSync(picked, text);
  expect(await files.attachments.copyFrom(SCAN, `file://${picked}`)).toBe(text.length);
};

const upload = (parts: string[]) => {
  // Two parts travel at a time and may end in either order, so the numbers are sorted before they
  // are compared.
  const sent: number[] = [];
  let start = 0;
  // Each part starts where the one before it ended: 'abcd', 'efgh' and 'ij' become 0 to 4, 4 to 8
  // and 8 to 10.
  const asked = parts.map((text, index) => {
    const part = { number: index + 1, url: `https://storage/${index + 1}`, start, end: start + text.length };
    start = part.end;
    return part;
  });
  return cloudUploader
    .startUpload('scan', files.attachments.path(SCAN), asked, {
      contentType: 'image/png',
      maxParallel: 2,
      showNotification: false,
      onProgress: () => {},
      onPartSent: ({ number }) => sent.push(number),
    })
    .then((result) => ({ ...result, sent: sent.sort() }));
};

afterAll(() => rmSync(dirname(Paths.document.path), { recursive: true }));
beforeEach(async () => {
  // Emptied first, so that the purge has no tasks of the previous test to deal with.
  system.tasks.length = 0;
  await purgeAttachmentsForUser(USER);
  openUserFiles(USER);
});

it('sends each part as a file of its own, and leaves none of them behind', async () => {
  await stage('abcdefghij');
  const bodies: string[] = [];
  system.onStart((task) => {
    // Read while the task starts, because the cut part is deleted as soon as its request has
    // ended.
    const body = readFileSync(task.options.source ?? '', 'utf8');
    bodies.push(body);
    // A refusal comes as an error with a code. From 400 on `put` resolves with it as a status
    // instead of rejecting, which is why the result below carries 403.
    if (body === 'ij') task.heard.error?.({ error: 'HTTP error: 403', errorCode: 403 });
    else task.heard.done?.({ responseCode: 200 });
  });
  expect(await upload(['abcd', 'efgh', 'ij'])).toEqual({ success: false, status: 403, sent: [1, 2] });
  expect(bodies.sort()).toEqual(['abcd', 'efgh', 'ij']);
  // The parts were cut to the same path as the attachment, but under the cache: `scan.1`, `scan.2`
  // and `scan.3`.
  const cached = new Directory(Paths.cache, `attachments-${USER}`, 'patient_document');
  expect(cached.list()).toEqual([]);
  expect(await files.attachments.list('patient_document')).toEqual([SCAN]);
});

it('waits for a part that the system is still sending since the last run', async () => {
  await stage('abcd');
  // All three things that `findTask` compares must fit: the id made of file name and part number,
  // the address in the metadata, and the state. Otherwise the task would be stopped or passed
  // over, and a new one created.
  const surviving = new system.FakeTask({
    id: 'scan.1',
    url: 'https://storage/1',
    source: files.attachments.path(SCAN),
    metadata: { path: files.attachments.path(SCAN), url: 'https://storage/1' },
  });
  surviving.state = 'UPLOADING';
  const running = upload(['abcd']);
  // The upload looks for former tasks asynchronously. An answer given before it listens would be
  // lost, and the test would hang.
  await vi.waitUntil(() => surviving.heard.done);
  expect(system.tasks).toEqual([surviving]);
  surviving.heard.done?.({ responseCode: 200 });
  expect(await running).toEqual({ success: true, sent: [1] });
});

it('shows a download only when it is whole, also one that ended without the application', async () => {
  const begin = () =>
    backgroundDownloader.createDownloadTask({
      id: 'scan',
      url: 'https://storage/scan',
      destination: files.attachments.path(SCAN),
      metadata: {},
    });
  // `destination` is the unfinished place that the system was given, not the one the caller asked
  // for. So the bytes are on disk while the store still shows nothing.
  system.onStart((task) => writeFileSync(task.options.destination ?? '', 'abc'));
  begin().start();
  expect(await files.attachments.stat(SCAN)).toBeNull();
  expect(await files.attachments.list('patient_document')).toEqual([]);

  const [task] = system.tasks;
  // Only the state changes and no listener is called, as when a download ends while the
  // application is closed.
  if (task) task.state = 'DONE';
  const [found] = await backgroundDownloader.getExistingDownloadTasks();
  // `done` sees the state, moves the file to the path kept in the metadata, and only then calls
  // its listener. The file can therefore be read right after this.
  await new Promise<void>((resolve) => found?.done(resolve));
  expect(await files.attachments.stat(SCAN)).toEqual({ size: 3 });
});

it('stops the transfers of a user, wipes all files, and names what could not be removed', async () => {
  await stage('abc');
  await files.staging?.copyFrom('scan/أشعة رنا.png', (await files.attachments.uri(SCAN)) ?? '');
  const staged = new Directory(Paths.cache, 'share-staging');
  expect(staged.exists).toBe(true);
  await files.transfers.update('row', () => 'text');
  const running = { id: 'scan', url: 'https://storage/scan', destination: files.attachments.path(SCAN) };
  new system.FakeTask({ ...running, metadata: { path: files.attachments.path(SCAN) } });
  // Differs from the task above only in the path in its metadata, so that alone must tell whose
  // download it is.
  const others = new system.FakeTask({ ...running, metadata: { path: '/documents/attachments-samer/a/b' } });
  // Only the first removal of a directory fails; later ones work. The staged copy and the stored
  // transfers must go all the same.
  const removal = vi.spyOn(Directory.prototype, 'delete').mockImplementationOnce(() => {
    throw new Error('The device is locked');
  });
  expect(await purgeAttachmentsForUser(USER)).toMatchObject({ failed: ['files'] });
  expect(system.tasks).toEqual([others]);
  expect(staged.exists).toBe(false);
  expect(await files.transfers.entries()).toEqual([]);
  removal.mockRestore();
  // What failed can be tried again: this run removes what was left, and the next finds nothing
  // more.
  expect(await purgeAttachmentsForUser(USER)).toEqual({ filesRemoved: 2, failed: [] });
  expect(await purgeAttachmentsForUser(USER)).toEqual({ filesRemoved: 0, failed: [] });
  // An empty id must be refused, not treated like a user who has no files.
  await expect(purgeAttachmentsForUser('')).rejects.toThrow('a user id is required to scope the attachment cache');
});
