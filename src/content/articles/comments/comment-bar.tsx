import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button, IconButton } from '@/core/ui/button'
import { Text, TextInput } from '@/core/ui/text'
import { type Comments, MOST_COMMENT_CHARACTERS } from './use-comments'

/** The comment box. `children` stand beside it for as long as there is nothing to send. */
export function CommentBar({ comments, children }: { comments: Comments; children: ReactNode }) {
  const { text, target } = comments
  const replying = target && `回复 ${target.nick}：`
  // Each new target brings a new box, which takes the cursor.
  const [aimed, setAimed] = useState({ target, count: 0 })
  if (target && target !== aimed.target) setAimed({ target, count: aimed.count + 1 })
  return (
    <BottomBar>
      {replying ? (
        <View className="-mt-2 flex-row items-center">
          <Text numberOfLines={1} className="flex-1 text-caption text-brand">
            {replying}
          </Text>
          <IconButton
            icon="xmark"
            label="取消回复"
            tone="muted"
            onPress={() => comments.setTarget(undefined)}
          />
        </View>
      ) : null}
      <View className="flex-row items-center gap-1.5">
        <View className="h-11 flex-1 flex-row items-center gap-2 rounded-full border border-page bg-page px-4 web:focus-within:border-brand">
          <TextInput
            key={aimed.count}
            autoFocus={aimed.count > 0}
            aria-label="评论"
            placeholder={replying ?? '说点什么...'}
            maxLength={600}
            enterKeyHint="send"
            value={text}
            onChangeText={comments.setText}
            onSubmitEditing={comments.submitComment}
            className="h-11 min-w-0 flex-1 web:outline-none"
          />
          {text ? (
            <Text
              className={`text-small ${text.length > MOST_COMMENT_CHARACTERS ? 'text-danger' : 'text-muted'}`}
            >
              {text.length}/{MOST_COMMENT_CHARACTERS}
            </Text>
          ) : null}
        </View>
        {text || target ? (
          <Button
            small
            label="发送"
            busy={comments.isSending}
            disabled={!comments.canSend}
            onPress={comments.submitComment}
          />
        ) : (
          children
        )}
      </View>
    </BottomBar>
  )
}
