import { getExistingDownloadTasks, getExistingUploadTasks } from '@kesha-antonov/react-native-background-downloader';

/** Ends what the system still moves for files below a folder, also of a former run of the application. */
export const stopTransfersBelow = async (root: string): Promise<void> => {
  const tasks = [...(await getExistingDownloadTasks()), ...(await getExistingUploadTasks())];
  const isBelow = ({ metadata }: (typeof tasks)[number]) => String(metadata.path).includes(`/${root}/`);
  await Promise.all(tasks.filter(isBelow).map((task) => task.stop()));
};
