import { newPerson } from './testing';

test('a signed-in person reads their own account', async () => {
  const ada = await newPerson('Ada');
  const { data } = await ada.client.auth.getUser();
  expect(data.user).toMatchObject({ id: ada.id, email: ada.email, user_metadata: { full_name: 'Ada' } });
});
