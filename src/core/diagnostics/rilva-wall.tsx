import { useEffect } from 'react';
import { rilvaWall } from './trail';

/** Stands beside a message that leaves the user no way on, draws nothing, and reports that message. */
export function RilvaWall({ message }: { message: string }) {
  useEffect(() => rilvaWall(message), [message]);
  return null;
}
