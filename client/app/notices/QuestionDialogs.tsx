import { useState } from 'react';
import { Button, Buttons } from '../../ui/Button';
import { Dialog } from '../../ui/Dialog';
import { Form } from '../../ui/Form';
import { OptionCardGrid } from '../../ui/OptionCardGrid';
import { TextField } from '../../ui/TextField';
import { useStore } from '../store';
import { confirmQuestion, promptQuestion, type Question } from './questions';

export function QuestionDialogs() {
  const text = useStore(promptQuestion);
  const yesOrNo = useStore(confirmQuestion);
  return (
    <>
      {text && <PromptDialog key={text.id} question={text} />}
      {yesOrNo && <ConfirmDialog question={yesOrNo} />}
    </>
  );
}

function ConfirmDialog({ question }: { question: Question<boolean> }) {
  const { message, title, confirmText, cancelText, danger, answer } = question;
  return (
    <Dialog question title={title} description={message} onClose={() => answer(false)}>
      <Buttons>
        <Button kind="quiet" first={danger} onClick={() => answer(false)}>
          {cancelText}
        </Button>
        <Button kind={danger ? 'destroy' : 'primary'} first={!danger} onClick={() => answer(true)}>
          {confirmText}
        </Button>
      </Buttons>
    </Dialog>
  );
}

function PromptDialog({ question }: { question: Question<string | null> }) {
  const { message, title, confirmText, cancelText, danger, placeholder, required, choices, answer } =
    question;
  const [text, setText] = useState(question.initial ?? '');
  const missing = required && text.trim() === '';
  return (
    <Dialog question title={title} description={message} onClose={() => answer(null)}>
      <Form className="grid gap-4" onSave={() => !missing && answer(text.trim())}>
        {choices ? (
          <OptionCardGrid columns={1} value={text} onChange={setText} options={choices} />
        ) : (
          <TextField
            label={message}
            hideLabel
            first
            value={text}
            onChange={setText}
            placeholder={placeholder}
            maxLength={200}
          />
        )}
        <Buttons>
          <Button kind="quiet" onClick={() => answer(null)}>
            {cancelText}
          </Button>
          <Button kind={danger ? 'destroy' : 'primary'} type="submit" disabled={missing}>
            {confirmText}
          </Button>
        </Buttons>
      </Form>
    </Dialog>
  );
}
