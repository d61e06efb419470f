/*
 * Maps the name of each module to a function that builds it, so classes are passed to `shareClass`
 * only when that function is called. Permission calls resolve to one fixed answer. The pickers
 * read `host.answers.picked`, copy those files into the cache and describe the copies; the image
 * manipulator starts from such a URI and saves further copies.
 */
import { randomUUID } from 'node:crypto';
import { copyFileSync, mkdirSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, extname, join } from 'node:path';
import type { ShareClass } from './expoCore.ts';
import { foldersOf, MIME_TYPES, pathOf, uriOf } from './files.ts';
import { absent, type Host, type Members, silent } from './host.ts';

/* The phone's system where it asks its owner: permissions, which are all given, and what is picked. */

const GRANTED = { granted: true, status: 'granted', canAskAgain: true, expires: 'never' };
const granted = (...names: string[]): Members => Object.fromEntries(names.map((name) => [name, async () => GRANTED]));

export const systemModules = (host: Host, shareClass: ShareClass): Record<string, () => Members> => {
  // A new folder for each call lets the copy keep its own name, even when the same file is picked
  // twice.
  const inCache = (name: string) => {
    const path = join(foldersOf(host).cache, randomUUID(), name);
    mkdirSync(dirname(path), { recursive: true });
    return path;
  };
  /** The application gets copies of what is picked. */
  const takeCopy = (source: string) => {
    const copy = inCache(basename(source));
    copyFileSync(source, copy);
    return copy;
  };
  // Each call makes another copy, so it belongs once in each result.
  const describe = (source: string) => ({
    uri: uriOf(takeCopy(source)),
    mimeType: MIME_TYPES[extname(source)] ?? 'application/octet-stream',
  });
  // Returns the function that the application calls. The answers are read at that call, so they
  // can change between two pickings, and what the application asks for, such as a limit, is not
  // looked at. `describeMore` gets the original path, and its fields win over those of `describe`.
  // An empty list counts as a cancelled choice.
  const pick = (describeMore: (source: string) => object) => async () => {
    const { picked } = host.answers;
    return picked.length > 0
      ? { canceled: false, assets: picked.map((source) => ({ ...describe(source), ...describeMore(source) })) }
      : { canceled: true, assets: null };
  };
  // The camera and the library share this. The size is stated, not read from the file, and agrees
  // with `PictureWork`, which starts at a width of 800, and with `Picture`, which makes 600 of
  // that.
  const pickPhoto = pick((source) => ({
    fileName: basename(source),
    fileSize: statSync(source).size,
    type: 'image',
    width: 800,
    height: 600,
  }));

  /** A picture that is made smaller keeps its bytes: nothing here could draw it anew. */
  class Picture {
    readonly #source: string;
    readonly #width: number;
    constructor(source: string, width: number) {
      this.#source = source;
      this.#width = width;
    }
    get width() {
      return this.#width;
    }
    /**
     * The shape is taken to be 4 to 3: a width of 400 gives a height of 300, whatever the file
     * holds.
     */
    get height() {
      return (this.#width * 3) / 4;
    }
    /**
     * Each save makes a new copy, so one picture can be saved more than once. The `base64` field
     * is there only if it was asked for.
     */
    async saveAsync({ base64 }: { base64?: boolean } = {}) {
      const bytes = readFileSync(this.#source);
      return {
        uri: uriOf(takeCopy(this.#source)),
        width: this.width,
        height: this.height,
        ...(base64 && { base64: bytes.toString('base64') }),
      };
    }
  }
  class PictureWork {
    readonly #source: string;
    #width = 800;
    constructor(uri: string) {
      this.#source = pathOf(uri);
    }
    /**
     * Returns itself so that calls can be chained. Without a width the former one stays, and a
     * height is not looked at.
     */
    resize({ width }: { width?: number }) {
      this.#width = width ?? this.#width;
      return this;
    }
    /**
     * The width is handed over as it is now; a later `resize` doesn't change a picture that was
     * already made.
     */
    async renderAsync() {
      return new Picture(this.#source, this.#width);
    }
  }

  return {
    ExpoCamera: () => ({
      ...granted('getCameraPermissionsAsync', 'requestCameraPermissionsAsync'),
      isModernBarcodeScannerAvailable: true,
      toggleRecordingAsyncAvailable: true,
      Picture: shareClass(class {}),
      ...absent('Type', 'FlashMode'),
    }),
    ExponentImagePicker: () => ({
      ...granted(
        'getCameraPermissionsAsync',
        'requestCameraPermissionsAsync',
        'getMediaLibraryPermissionsAsync',
        'requestMediaLibraryPermissionsAsync',
      ),
      getPendingResultAsync: async () => null,
      launchCameraAsync: pickPhoto,
      launchImageLibraryAsync: pickPhoto,
    }),
    ExpoDocumentPicker: () => ({
      getDocumentAsync: pick((source) => ({
        name: basename(source),
        size: statSync(source).size,
        lastModified: 0,
      })),
    }),
    // `Picture` is passed to `shareClass` although the module doesn't list it, because
    // `renderAsync` hands out its instances. The cast in `manipulate` is for the types alone: the
    // constructor gets the URI.
    ExpoImageManipulator: () => {
      shareClass(Picture);
      const Context = shareClass(PictureWork);
      return { Context, manipulate: (uri: string) => new Context(...([uri] as never[])) };
    },
    ExpoContactsNext: () => ({
      Contact: shareClass(class {}),
      ...absent('Group', 'Container', 'ContactNext'),
      ...granted('getPermissionsAsync', 'requestPermissionsAsync'),
    }),
    ExpoLocation: () => granted('getForegroundPermissionsAsync', 'requestForegroundPermissionsAsync'),
    CalendarNext: () => ({
      ExpoCalendar: shareClass(class {}),
      ExpoCalendarEvent: shareClass(class {}),
      ExpoCalendarAttendee: shareClass(class {}),
      ExpoCalendarReminder: shareClass(class {}),
      getCalendars: async () => [],
      ...granted('getCalendarPermissions', 'requestCalendarPermissions'),
    }),
    ExpoNotificationPermissionsModule: () => granted('getPermissionsAsync', 'requestPermissionsAsync'),
    ExpoLocalAuthentication: () => ({
      getEnrolledLevelAsync: async () => 2,
      authenticateAsync: async () => ({ success: true }),
    }),
    ExpoWebBrowser: () => silent('dismissBrowser'),
  };
};
