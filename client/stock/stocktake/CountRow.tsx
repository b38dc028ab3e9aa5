import { memo } from 'react';
import type { StocktakeLine } from '../../../shared/stock/stocktake';
import { useLang } from '../../i18n/language';
import { Num } from '../../ui/Figures';
import { formatQty, withSign } from '../../ui/format';
import { QuantityField } from '../../ui/NumberFields';

type Props = {
  line: StocktakeLine;
  entry: string;
  variance: number | null;
  /** Missing in a closed session. */
  onType?: (lineId: string, text: string) => void;
};

export const countFieldOf = ({ id }: StocktakeLine) =>
  document.querySelector<HTMLInputElement>(`input[data-line="${CSS.escape(id)}"]`);

/** Drawn again only when its own count changes: a long count has hundreds open. */
export const CountRow = memo(function CountRow({ line, entry, variance, onType }: Props) {
  const { t } = useLang();
  return (
    <tr>
      <td className="tv-wide">
        <div className="tv-cell">
          <span>
            <b>
              <bdi>{line.name}</bdi>
            </b>
            {line.barcode && (
              <small>
                <Num>{line.barcode}</Num>
              </small>
            )}
          </span>
        </div>
      </td>
      <td className="max-sm:hidden">
        <bdi>{line.unit || '—'}</bdi>
      </td>
      <td className="tv-end">
        <Num>{formatQty(line.expected_qty)}</Num>
        {line.unit && (
          <small className="block sm:hidden">
            <bdi>{line.unit}</bdi>
          </small>
        )}
      </td>
      <td className={onType ? undefined : 'tv-end'}>
        {onType ? (
          <QuantityField
            hideLabel
            className="w-32 max-sm:w-20"
            label={`${t('Counted')}: ${line.name}`}
            placeholder="—"
            value={entry}
            onChange={text => onType(line.id, text)}
            input={{ 'data-line': line.id }}
          />
        ) : (
          <Num className="tv-strong">{line.counted_qty === null ? '—' : formatQty(line.counted_qty)}</Num>
        )}
      </td>
      <td className="tv-end sm:min-w-24">
        {variance === null ? (
          '—'
        ) : (
          <Num className={`tv-strong ${toneOf(variance)}`}>{withSign(variance, formatQty(variance))}</Num>
        )}
      </td>
    </tr>
  );
});

const toneOf = (variance: number) => (variance < 0 ? 'tv-bad' : variance > 0 ? 'tv-warn' : 'tv-ok');
