/*
 * Serves WebSocket connections whose clients join channels with JSON frames, and pushes changed
 * rows to the channels that asked for them. A connection is let in by its key before the upgrade;
 * a join then adds a channel to a set that all connections share, and a leave or a closed socket
 * takes it out. Changes queue up on one promise chain, and for each channel concerned the row is
 * read anew with the rights of that channel's token. Joining and telling both wait until the
 * change triggers are in place.
 */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocket, WebSocketServer } from 'ws';
import type { Backend } from '../backend';
import { identify } from '../callers';
import { Refusal } from '../http';
import type { Condition } from '../rest/query';
import { type Change, createReader, parseFilter, publishChanges } from './changes';

/** [join reference, message reference, topic, event, payload] */
type Frame = [string | null, string | null, string, string, Record<string, unknown>];

/** What a listener asked for, word for word, since the client compares; and our number for it. */
type Binding = {
  /**
   * Given out at the join and sent again with every change that matches, so that the client knows
   * which of its requests a change answers.
   */
  id: number;
  asked: { event: string; schema: string; table?: string; filter?: string };
  where: Condition[];
};

type Channel = {
  joined: string | null;
  topic: string;
  /**
   * Checked again at each change that concerns the channel, so a token that no longer passes ends
   * the channel then and not before.
   */
  token: string;
  bindings: Binding[];
  socket: WebSocket;
};

type Join = {
  config?: { postgres_changes?: Binding['asked'][]; private?: boolean };
  access_token?: string;
};

type Reply = { status: 'ok' | 'error'; response: object };

export type Realtime = {
  connect(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  close(): void;
};

/** Live channels: each listener learns of the changed rows that they may read. */
export function createRealtime(backend: Backend): Realtime {
  const server = new WebSocketServer({ noServer: true, maxPayload: 1024 * 1024 });
  const channels = new Set<Channel>();
  const readRow = createReader(backend);
  // The tail of the queue: a change starts only when the one before it has been told to all, which
  // keeps the order. The catch lets the queue go on after a failure.
  let told = Promise.resolve();
  const publishing = publishChanges(backend.db, (change) => {
    told = told.then(() => tellAll(change)).catch((error) => console.error(error));
  });
  let bindings = 0;

  async function tellAll(change: Change): Promise<void> {
    const columns = (await publishing).get(change.table) ?? [];
    // The notification carries no time of its own, so the moment of telling goes out as the commit
    // timestamp.
    const time = new Date().toISOString();
    for (const channel of channels) {
      const concerned = channel.bindings.filter(
        ({ asked }) =>
          (asked.event === '*' || asked.event === change.type) &&
          (!asked.table || asked.table === '*' || asked.table === change.table),
      );
      if (concerned.length === 0) continue;
      const caller = identify(null, channel.token, backend.secrets);
      if (typeof caller === 'string') {
        // The client joins again by itself, with the token it has by then.
        channels.delete(channel);
        send(channel, 'phx_error', { reason: caller });
        continue;
      }
      const ids: number[] = [];
      let row: string | null = null;
      // Each binding has its own filter and needs its own read, but the row is the same, so the
      // first one found is kept. With binding 4 on house_id=eq.7 and binding 5 on house_id=eq.8, a
      // row of house 7 gives the ids [4].
      for (const { id, where } of concerned) {
        // A read that fails counts as a row not found, so the remaining bindings and channels
        // still get their turn.
        const found = await readRow(change, where, caller).catch(() => null);
        if (found) ids.push(id);
        row ??= found;
      }
      if (!row) continue;
      const record = JSON.parse(row) as object;
      const deleted = change.type === 'DELETE';
      send(channel, 'postgres_changes', {
        ids,
        data: {
          type: change.type,
          schema: 'public',
          table: change.table,
          commit_timestamp: time,
          columns,
          ...(!deleted && { record }),
          ...(change.type !== 'INSERT' && { old_record: change.key }),
          errors: null,
        },
      });
    }
  }

  async function join(
    socket: WebSocket,
    [joined, , topic]: Frame,
    payload: Join,
    key: string,
  ): Promise<Reply> {
    const token = payload.access_token ?? key;
    const caller = identify(null, token, backend.secrets);
    if (typeof caller === 'string') return refusal(`InvalidJWTToken: ${caller}`);
    if (payload.config?.private) return refusal('The local backend has no private channels.');
    const published = await publishing;
    const asked = payload.config?.postgres_changes ?? [];
    const unknown = asked.find(
      ({ schema, table }) => schema !== 'public' || (table && !published.has(table)),
    );
    if (unknown)
      return refusal(`Not in the publication supabase_realtime: ${unknown.schema}.${unknown.table}`);
    // Building the channel may throw: a filter without a table finds no columns to be looked up in
    // and is refused.
    const channel: Channel = {
      joined,
      topic,
      token,
      socket,
      bindings: asked.map((binding) => ({
        id: ++bindings,
        asked: binding,
        where: parseFilter(binding.filter, published.get(binding.table ?? '')),
      })),
    };
    // Joining a topic again replaces the earlier channel, else each change would arrive twice. It
    // comes after all that can refuse, so a failed join leaves the earlier channel as it was.
    leave(socket, topic);
    channels.add(channel);
    return {
      status: 'ok',
      response: { postgres_changes: channel.bindings.map(({ id, asked }) => ({ id, ...asked })) },
    };
  }

  // Without a topic, every channel of the socket goes.
  function leave(socket: WebSocket, topic?: string): void {
    for (const channel of channels) {
      if (channel.socket === socket && (!topic || channel.topic === topic)) channels.delete(channel);
    }
  }

  async function receive(socket: WebSocket, frame: Frame, key: string): Promise<void> {
    const [joined, reference, topic, event, payload] = frame;
    const reply = (answer: Reply) =>
      socket.send(JSON.stringify([joined, reference, topic, 'phx_reply', answer]));
    switch (event) {
      case 'heartbeat':
        return reply({ status: 'ok', response: {} });
      case 'phx_join': {
        const answer = await join(socket, frame, payload, key).catch((error) => refusal(reasonOf(error)));
        reply(answer);
        if (answer.status === 'ok') {
          // The client hears the topic without its prefix: realtime:houses becomes houses.
          const message = { channel: topic.replace(/^realtime:/, ''), extension: 'postgres_changes' };
          const status = { ...message, message: 'Subscribed to PostgreSQL', status: 'ok' };
          socket.send(JSON.stringify([joined, null, topic, 'system', status]));
        }
        return;
      }
      case 'access_token':
        for (const channel of channels) {
          if (channel.socket === socket && channel.topic === topic)
            channel.token = String(payload.access_token);
        }
        return;
      case 'phx_leave':
        leave(socket, topic);
        return reply({ status: 'ok', response: {} });
      default:
        return reply(refusal(`The local backend tells changed rows only, and knows no ${event}.`));
    }
  }

  server.on('connection', (socket: WebSocket, key: string) => {
    // Node throws an error event that nobody listens to. Terminating leads to the close event,
    // which removes the channels.
    socket.on('error', () => socket.terminate());
    socket.on('close', () => leave(socket));
    socket.on('message', (data, isBinary) => {
      const frame = isBinary ? null : parseFrame(data.toString());
      // Broadcasts come as binary; without them the client learns soonest from a closed connection.
      if (!frame) return socket.close(1003, 'The local backend tells changed rows only.');
      receive(socket, frame, key).catch((error) => console.error(error));
    });
  });

  return {
    connect(request, socket, head) {
      const key = new URLSearchParams(request.url?.split('?')[1]).get('apikey');
      const caller = identify(key, null, backend.secrets);
      // Before the upgrade the socket still speaks plain HTTP, so the refusal is written by hand.
      if (typeof caller === 'string') return void socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n');
      server.handleUpgrade(request, socket, head, (opened) => server.emit('connection', opened, key));
    },
    close() {
      for (const socket of server.clients) socket.terminate();
    },
  };
}

function send({ socket, joined, topic }: Channel, event: string, payload: object): void {
  if (socket.readyState !== WebSocket.OPEN) return;
  socket.send(JSON.stringify([event === 'phx_error' ? joined : null, null, topic, event, payload]));
}

const refusal = (reason: string): Reply => ({ status: 'error', response: { reason } });

/**
 * Only a refusal's own words reach the client; other errors stay unnamed.
 */
const reasonOf = (error: unknown) =>
  error instanceof Refusal ? String((error.answer.body as { message: string }).message) : 'Unknown error';

/**
 * Gives null for text that is no JSON and for JSON of another shape: a bare 7 cannot be
 * destructured, and the TypeError ends in the same catch.
 */
function parseFrame(text: string): Frame | null {
  try {
    const frame = JSON.parse(text) as Frame;
    const [, , topic, event, payload] = frame;
    const whole =
      typeof topic === 'string' && typeof event === 'string' && payload && typeof payload === 'object';
    return whole ? frame : null;
  } catch {
    return null;
  }
}
