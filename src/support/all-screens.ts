// One script for the screens of chat and support, in both apps.
export {}
