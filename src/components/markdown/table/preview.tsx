import type {ReactNode} from 'react';

import {TableGrid} from './table';

export function MarkdownTable({rows}: {numColumns: number; rows: ReactNode[]}) {
  return <TableGrid rows={rows} width='100%' />;
}
