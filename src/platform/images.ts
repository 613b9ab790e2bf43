import { File } from 'expo-file-system';

export * from './images-shared';

export const readBase64 = (uri: string): Promise<string> => new File(uri).base64();
