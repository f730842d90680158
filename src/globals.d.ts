/// <reference types="uniwind/types" />

declare module '*.css'
