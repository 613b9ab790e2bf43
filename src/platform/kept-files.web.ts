import type * as phone from './kept-files';

// Browsers have no documents folder: files lie in a database of the browser, by folder and name.
const DATABASE = 'hovi-files';
const TABLE = 'files';

export const keepFile: typeof phone.keepFile = async (folder, name, base64) => {
  const uri = `${folder}/${name}`;
  await inTable('readwrite', (table) => table.put(base64, uri));
  return uri;
};

export const readKeptFile: typeof phone.readKeptFile = async (uri) => {
  const base64 = await inTable('readonly', (table) => table.get(uri));
  return typeof base64 === 'string' ? base64 : null;
};

export const removeKeptFile: typeof phone.removeKeptFile = async (uri) => {
  await inTable('readwrite', (table) => table.delete(uri));
};

/** Runs one request; it counts only once the browser has written it down. */
async function inTable(
  mode: IDBTransactionMode,
  ask: (table: IDBObjectStore) => IDBRequest,
): Promise<unknown> {
  const database = await open();
  try {
    return await new Promise((resolve, reject) => {
      const transaction = database.transaction(TABLE, mode);
      const request = ask(transaction.objectStore(TABLE));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error);
    });
  } finally {
    database.close();
  }
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
