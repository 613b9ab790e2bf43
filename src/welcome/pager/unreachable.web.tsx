import type { ComponentProps } from 'react';
import type * as phone from './unreachable';

export function Unreachable({ when, children }: ComponentProps<typeof phone.Unreachable>) {
  return (
    <div inert={when} style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}>
      {children}
    </div>
  );
}
