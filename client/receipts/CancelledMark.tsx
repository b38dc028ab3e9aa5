import { bilingual } from './bilingual';

/** Styled in place: it stands on the roll and on A4 alike. */
const STAMP = {
  margin: '2mm 0',
  border: '2px solid #000',
  fontSize: '1.3em',
  fontWeight: 700,
  textAlign: 'center',
} as const;

export const CancelledMark = () => <div style={STAMP}>{bilingual('ملغى', 'Cancelled')}</div>;
