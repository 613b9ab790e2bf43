import { Directory, File, Paths } from 'expo-file-system';

/** Writes a file that stays until the app removes it; answers where it lies. */
export async function keepFile(folder: string, name: string, base64: string): Promise<string> {
  const directory = new Directory(Paths.document, folder);
  try {
    directory.create({ intermediates: true, idempotent: true });
  } catch {
    // It may stand already; if not, the write says so.
  }
  const file = new File(directory, name);
  file.write(base64, { encoding: 'base64' });
  return file.uri;
}

/** Null when the file is gone, as after the phone's storage was cleared. */
export async function readKeptFile(uri: string): Promise<string | null> {
  const file = new File(uri);
  return file.exists ? file.base64() : null;
}

export async function removeKeptFile(uri: string): Promise<void> {
  const file = new File(uri);
  if (file.exists) file.delete();
}
