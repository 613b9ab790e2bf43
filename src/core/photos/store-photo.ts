import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';

type PhotoOptions = {
  contentType?: string;
  /** Takes the place of the photo that is there; without it, that one counts as an earlier try whose answer got lost. */
  upsert?: boolean;
};

/** Puts a photo into a bucket. */
export const storePhoto = (
  bucket: string,
  path: string,
  photo: ArrayBuffer,
  { contentType = 'image/jpeg', upsert = false }: PhotoOptions = {},
): Promise<void> =>
  twice(async () => {
    const { error } = await supabase.storage.from(bucket).upload(path, photo, { contentType, upsert });
    if (error && !isThereAlready(error)) throw error;
  });

const isThereAlready = (error: { message: string; statusCode?: unknown }): boolean =>
  String(error.statusCode) === '409' || /already exists|duplicate/i.test(error.message);
