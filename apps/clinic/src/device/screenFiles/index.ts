/** A phone has read all screens with the application. */
export const screenFiles = (): (() => PromiseLike<unknown>)[] => [];
export const entryScreen = async (): Promise<void> => {};
