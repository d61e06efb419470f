import {
  completeHandler,
  createDownloadTask,
  createUploadTask,
  getExistingDownloadTasks,
  getExistingUploadTasks,
  type DownloadTask as SystemTask,
  setConfig,
} from '@kesha-antonov/react-native-background-downloader';
import { File, Paths } from 'expo-file-system';
import { Platform } from 'react-native';
import { abortError } from '#/utils/abortError';
import { yieldToScreen } from '#/utils/inSteps';
import { toPath, UNFINISHED } from '../files/NativeFileSystem';
import { sendParts } from './sendParts';
import { removeFormerNotification, showUploads } from './showUploads';
import type { BackgroundDownloader, CloudUploader, DownloadTask, UploadPart } from './Transfers';

export { ongoingNotifications } from './ongoingNotifications';
export type * from './Transfers';

// The application has a notification of its own for all downloads together.
setConfig({ showNotificationsEnabled: false });
removeFormerNotification();

const fileAt = (path: string) => new File(`file://${encodeURI(path)}`);

const SLICE_BYTES = 512 * 1024;

/** The system sends whole files only. Parts lie in the user's folder in the cache, which a wipe empties, too. */
const partOf = (file: File, { number, start, end }: UploadPart) =>
  start === 0 && end === file.size
    ? file
    : new File(`${file.uri.replace(Paths.document.uri, Paths.cache.uri)}.${number}`);

const cut = async (file: File, part: File, { start, end }: UploadPart) => {
  part.create({ intermediates: true, overwrite: true });
  const [from, to] = [file.open(), part.open()];
  try {
    from.offset = start;
    for (let left = end - start; left > 0; left -= SLICE_BYTES) {
      to.writeBytes(from.readBytes(Math.min(left, SLICE_BYTES)));
      await yieldToScreen();
    }
  } finally {
    from.close();
    to.close();
  }
};

/** Goes on with a part that the system is still sending for a former run of the application. */
const findTask = async (id: string, url: string) => {
  const former = (await getExistingUploadTasks()).find((task) => task.id === id);
  if (former?.state === 'UPLOADING' && former.metadata.url === url) return former;
  await former?.stop();
  return null;
};

const uploader = sendParts<File>({
  open: async (path) => {
    const file = fileAt(path);
    if (!file.exists) throw new Error('There is no file at this path');
    return file;
  },
  put: async (file, part, { contentType, signal, onSent }) => {
    const path = toPath(file.uri);
    const id = `${file.name}.${part.number}`;
    const source = partOf(file, part);
    const former = await findTask(id, part.url);
    if (!former && source !== file) await cut(file, source, part);
    const task =
      former ??
      createUploadTask({
        id,
        url: part.url,
        source: toPath(source.uri),
        method: 'PUT',
        mimeType: contentType,
        metadata: { path, url: part.url },
      });
    let stop = () => {};
    try {
      return await new Promise<number>((resolve, reject) => {
        stop = () => {
          task.stop().then(() => reject(abortError()), reject);
        };
        if (signal.aborted) return stop();
        signal.addEventListener('abort', stop);
        task
          .progress(({ bytesUploaded }) => onSent(bytesUploaded))
          .done(({ responseCode }) => resolve(responseCode))
          .error(({ error, errorCode }) => (errorCode >= 400 ? resolve(errorCode) : reject(new Error(error))));
        if (!former) task.start();
      });
    } finally {
      signal.removeEventListener('abort', stop);
      if (source !== file && source.exists) source.delete();
    }
  },
});

export const cloudUploader: CloudUploader = {
  ...uploader,
  startUpload: (id, path, parts, options) => {
    if (!options.showNotification) return uploader.startUpload(id, path, parts, options);
    const { update, end } = showUploads(id);
    const onProgress = (fraction: number) => {
      update(fraction);
      options.onProgress(fraction);
    };
    return uploader.startUpload(id, path, parts, { ...options, onProgress }).finally(end);
  },
};

/** Android writes a download to its place while it runs; iOS puts it there when it is whole. */
const placeOf = (destination: string) => (Platform.OS === 'ios' ? destination : `${destination}${UNFINISHED}`);

const follow = (task: SystemTask): DownloadTask => {
  const destination = String(task.metadata.path);
  const place = placeOf(destination);
  let fail = (_failure: { error: string }) => {};
  let hasEnded = false;
  const finish = async () => {
    if (place !== destination) await fileAt(place).move(fileAt(destination), { overwrite: true });
  };
  const followed: DownloadTask = {
    id: task.id,
    get state() {
      return task.state;
    },
    begin: (listener) => {
      task.begin(() => listener());
      return followed;
    },
    progress: (listener) => {
      task.progress(listener);
      return followed;
    },
    done: (listener) => {
      const end = () => {
        if (hasEnded) return;
        hasEnded = true;
        finish().then(listener, (error) => fail({ error: String(error) }));
      };
      task.done(end);
      // It may have ended while the application was closed.
      if (task.state === 'DONE') end();
      return followed;
    },
    error: (listener) => {
      fail = listener;
      task.error(listener);
      return followed;
    },
    start: () => task.start(),
    stop: async () => {
      await task.stop();
      const left = fileAt(place);
      if (place !== destination && left.exists) left.delete();
    },
  };
  return followed;
};

export const backgroundDownloader: BackgroundDownloader = {
  createDownloadTask: ({ id, url, destination, headers, metadata }) =>
    follow(
      createDownloadTask({
        id,
        url,
        destination: placeOf(destination),
        headers,
        metadata: { ...metadata, path: destination },
      }),
    ),
  getExistingDownloadTasks: async () => {
    const tasks = await getExistingDownloadTasks();
    const goOn = tasks.filter(({ state }) => state === 'DOWNLOADING' || state === 'DONE');
    // The system has given these up, and nobody would take them up again.
    await Promise.all(tasks.filter((task) => !goOn.includes(task)).map((task) => task.stop()));
    return goOn.map(follow);
  },
  completeHandler: (id) => void completeHandler(id),
};
