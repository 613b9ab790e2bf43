/** A test that needs the local backend's outbox or account chooser; left out where another backend is tested. */
export const localTest = process.env.HOVI_BACKEND_APART ? test.skip : test;
