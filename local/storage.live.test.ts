import { randomUUID } from 'node:crypto';
import { newPerson, type TestPerson } from './testing';

const bytes = (text: string) => new TextEncoder().encode(text).buffer;
const JPEG = { contentType: 'image/jpeg' };

const personal = ({ client }: TestPerson) => client.storage.from('personal');
const avatars = ({ client }: TestPerson) => client.storage.from('avatars');
const textAt = async (address: string) => {
  const response = await fetch(address);
  return response.ok ? response.text() : response.status;
};

test('an avatar is replaced in place, shown to everybody, and changed by nobody else', async () => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  const path = `${ada.id}/avatar`;
  const first = await avatars(ada).upload(path, bytes('first'), JPEG);
  expect(first).toMatchObject({ error: null, data: { path, fullPath: `avatars/${path}` } });
  expect((await avatars(ada).upload(path, bytes('again'), JPEG)).error).toMatchObject({ statusCode: '409' });

  const second = new Blob(['second'], { type: 'image/png' });
  const replaced = await avatars(ada).upload(path, second, { upsert: true });
  expect(replaced).toMatchObject({ error: null, data: { id: first.data!.id } });
  const address = avatars(ben).getPublicUrl(path).data.publicUrl;
  expect(await textAt(address)).toBe('second');

  for (const upsert of [true, false]) {
    const { error } = await avatars(ben).upload(`${ada.id}/${upsert ? 'avatar' : 'x'}`, bytes('ben'), {
      ...JPEG,
      upsert,
    });
    expect(error).toMatchObject({ status: 400, statusCode: '403' });
  }
  expect(await textAt(address)).toBe('second');
});

test('a private file is read by its owner and by whoever holds a signed address', async () => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  const path = `${ada.id}/${randomUUID()}.jpg`;
  expect((await personal(ada).upload(path, bytes('mine'), JPEG)).error).toBeNull();
  const signed = await personal(ada).createSignedUrls([path, 'missing.jpg'], 60);
  expect(signed.data).toMatchObject([
    { path, error: null },
    { path: 'missing.jpg', error: expect.any(String), signedUrl: null },
  ]);
  const address = signed.data![0]!.signedUrl!;
  expect(await textAt(address)).toBe('mine');
  expect(await textAt(address.replace(path, `${ada.id}/other.jpg`))).toBe(400);
  expect(await textAt(personal(ada).getPublicUrl(path).data.publicUrl)).toBe(400);

  expect((await personal(ben).createSignedUrl(path, 60)).error).toMatchObject({ statusCode: '404' });
  expect((await personal(ben).download(path)).error).not.toBeNull();
  expect((await personal(ben).list(ada.id)).data).toEqual([]);
  expect((await personal(ben).remove([path])).data).toEqual([]);
  expect(await (await personal(ada).download(path)).data!.text()).toBe('mine');

  expect((await personal(ada).remove([path, 'missing.jpg'])).data).toMatchObject([{ name: path }]);
  expect(await textAt(address)).toBe(400);
});

test.each([
  ['avatars', 'avatar', 'text/plain', 10, '415'],
  ['avatars', 'avatar', 'image/png', 5 * 1024 * 1024 + 1, '413'],
  ['avatars', 'a\u0000vatar', 'image/png', 10, '400'],
  ['nowhere', 'avatar', 'image/png', 10, '404'],
])(
  'an upload to %s as %j of %s with %i bytes is refused',
  async (bucket, name, contentType, size, statusCode) => {
    const { id, client } = await newPerson();
    const { error } = await client.storage
      .from(bucket)
      .upload(`${id}/${name}`, new ArrayBuffer(size), { contentType });
    expect(error).toMatchObject({ status: 400, statusCode });
  },
);
