import { useState } from 'react';
import type { BusinessSettings } from '../../../shared/businessSettings';
import { api } from '../../app/api';
import { writeDevice } from '../../app/device';
import { setBusinessTypeAndFeatures } from '../../app/useBusinessType';
import { useLang } from '../../i18n/language';
import { type Draft, useDraft } from '../../office/useDraft';
import { bodyOf, formOf, type SettingsForm } from './form';

/** The form of all tabs. `saved`: the server has just taken what is on the screen. */
export function useSettingsForm(stored: BusinessSettings, reload: () => void) {
  const { t, lang } = useLang();
  const [wasSaved, setWasSaved] = useState(false);
  const draft: Draft<SettingsForm> = useDraft(() => formOf(stored, lang), {
    send: form =>
      api.put('/api/business-settings', bodyOf(form), { as: 'staff', failure: t('Failed to save.') }),
    onSaved(_answer, form) {
      setWasSaved(true);
      // The owner's list of first steps ticks "name and tax on the receipt" by it.
      writeDevice('tavlin_receipt_reviewed', '1');
      setBusinessTypeAndFeatures(form.business_type, form.features);
      if (form.jofotara_secret_key) draft.reset({ ...form, jofotara_secret_key: '' });
      reload();
    },
  });
  return { draft, saved: wasSaved && !draft.dirty && !draft.busy && !draft.error };
}
